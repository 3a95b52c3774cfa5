/** What a newcomer is asked for, with what a brand wants to know whose card they get. */
import { type CardFormDefinition, type CardFormMaster, resolveCardFormDefinition } from '@/cards/cardForm';
import { getBaseTemplateConfig, getFormTemplateName, mergeFormTemplateDefinitions } from '@/cards/forms/formTemplates';
import { extractAgreementElements } from '@/cards/registration/form/agreementElements';
import { excludeFieldsFromViewElements } from '@/forms/definition/viewElements';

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

/** Nobody subscribes to anything while they introduce themselves. */
const LEFT_OUT: ReadonlySet<string> = new Set(['mobileOptIn', 'emailOptIn']);

export function buildReceptionForm(master: CardFormMaster | null, language: string): CardFormDefinition {
  const base = getBaseTemplateConfig(getFormTemplateName(master)) ?? { fields: [], required: [] };
  const definition = resolveCardFormDefinition({
    master,
    mode: 'add',
    needsRegistration: true,
    language,
    templateOverride: mergeFormTemplateDefinitions(base, TEMPLATE),
  });
  if (!definition) return EMPTY;
  const asked = excludeFieldsFromViewElements(definition.view?.elements ?? [], LEFT_OUT);
  const { inputElements, agreementElements } = extractAgreementElements(asked);
  return { ...definition, view: { ...definition.view, elements: [...inputElements, ...agreementElements] } };
}
