/** What a newcomer is asked for. */
import { type CardFormDefinition, resolveCardFormDefinition } from '@/cards/cardForm';

const NAME = { schema: { format: 'name' } };

const TEMPLATE = {
  fields: [
    { name: 'givenName', ...NAME },
    { name: 'familyName', ...NAME },
    'gender',
    'birth',
    // Proved already. Some countries have numbers shorter than forms allow elsewhere.
    { name: 'mobile', readOnly: true, schema: { pattern: '^[0-9]{7,15}$' } },
    'email',
  ],
  required: ['givenName', 'gender', 'birth', 'mobile'],
};

const EMPTY: CardFormDefinition = {
  name: 'reception-empty',
  schema: { type: 'object', properties: {} },
  view: { elements: [] },
};

export const buildReceptionForm = (language: string): CardFormDefinition =>
  resolveCardFormDefinition({
    master: null,
    mode: 'add',
    needsRegistration: true,
    language,
    templateOverride: TEMPLATE,
  }) ?? EMPTY;
