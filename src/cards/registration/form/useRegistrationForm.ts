/**
 * The brand's form as this person gets it: what their profile answers is told, the rest is asked.
 *
 * It is made once. The registration itself changes the card, the profile may be synchronised, and
 * nobody wants a form to change under their fingers.
 */
import { useState } from 'react';
import { type CardFormDefinition, resolveCardFormDefinition } from '@/cards/cardForm';
import { composeRegisterFormState } from '@/cards/cardFormState';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isObject, type PlainObject } from '@/core/util/objects';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useCurrentPerson } from '@/data/hooks/persons';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { excludeFieldsFromViewElements } from '@/forms/definition/viewElements';
import { type TranslateLabel, useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateForm } from '@/forms/validation/validateForm';
import { getDisplayName } from '@/settings/person/names';
import { extractAgreementElements } from './agreementElements';
import { describeSharedFields, type SharedField } from './sharedFields';

export interface RegistrationForm {
  /** What is left to ask; absent when the profile answers everything and there are no terms. */
  readonly definition?: CardFormDefinition;
  readonly initialValues: PlainObject;
  readonly sharedFields: readonly SharedField[];
  readonly person: { readonly gender?: string | null; readonly imageUrl?: string | null };
}

interface Sources {
  readonly master: CardMaster;
  readonly person: Person | null;
  readonly card: Card | null;
  readonly mode: 'add' | 'edit';
  readonly language: string;
}

/** `refused` are fields that the brand did not take as the profile has them. */
export function composeRegistrationForm(
  { master, person, card, mode, language }: Sources,
  translateLabel: TranslateLabel,
  refused: readonly string[] = [],
): RegistrationForm {
  const definition = resolveCardFormDefinition({ master, mode, needsRegistration: true, language });
  const facts = { gender: person?.gender, imageUrl: person?.image?.original };
  if (!definition) return { initialValues: {}, sharedFields: [], person: facts };

  const existingFormData = isObject(card?.formData) ? card.formData : null;
  const state = composeRegisterFormState({ definition, profileSnapshot: person, existingFormData });
  // What this brand would refuse has to be asked for, or the person could never get past it.
  const { errors } = validateForm(definition.schema ?? {}, state.initialValues);
  const keys = new Set([...state.profileBoundKeys].filter((name) => !errors[name] && !refused.includes(name)));
  const asked = extractAgreementElements(excludeFieldsFromViewElements(state.viewElementsFull, keys));
  const elements = [...asked.inputElements, ...asked.agreementElements];

  const displayName = person ? getDisplayName(namesOf(person)) : '';
  const shared = { definition, keys, values: state.initialValues, displayName };
  return {
    definition: elements.length > 0 ? { ...definition, view: { ...definition.view, elements } } : undefined,
    initialValues: state.initialValues,
    sharedFields: describeSharedFields(shared, translateLabel),
    person: facts,
  };
}

const namesOf = ({ givenName, familyName, alias, name }: Person) => ({
  givenName,
  familyName,
  alias,
  nameOrder: name?.displayAs,
});

export interface RegistrationTarget {
  /** The card master's id as long as there is no card. */
  readonly cardId: string;
  readonly masterId: string;
  readonly mode?: string;
}

interface AskedForm {
  /** Nothing until the card's program is there. */
  readonly content: RegistrationForm | undefined;
  /** Adds fields that the profile answered, for a brand that wants other answers. */
  readonly ask: (fields: readonly string[]) => void;
}

interface Kept {
  readonly sources: Sources;
  readonly refused: readonly string[];
  readonly content: RegistrationForm;
}

export function useRegistrationForm({ cardId, masterId, mode }: RegistrationTarget): AskedForm {
  const master = useCardMaster(masterId);
  const person = useCurrentPerson();
  const card = useCard(cardId);
  const { currentLanguage: language } = useTranslation();
  const translateLabel = useLabelTranslator();
  const [kept, keep] = useState<Kept>();
  if (!kept && master) {
    const sources = { master, person, card, mode: mode === 'add' ? 'add' : 'edit', language } as const;
    keep({ sources, refused: [], content: composeRegistrationForm(sources, translateLabel) });
  }
  const ask = (fields: readonly string[]): void =>
    keep((known) => {
      if (!known) return known;
      // A part of an address is asked for with the address.
      const refused = [...known.refused, ...fields.map((field) => field.replace(/\..*/, ''))];
      return { ...known, refused, content: composeRegistrationForm(known.sources, translateLabel, refused) };
    });
  return { content: kept?.content, ask };
}
