/** The card's number in a form, for what reads it off the card itself or off a photo. */
import type { RefObject } from 'react';
import { isObject } from '@/core/util/objects';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import type { FormHandle } from '@/forms/form/BaseForm';
import type { ScannedCardNumber } from '@/forms/scannedCardNumber';

/** A card can be saved without its number, after a question: no form says that it has to be filled in. */
export const withOptionalNumber = <Definition extends FormDefinition>(form: Definition): Definition => ({
  ...form,
  schema: { ...form.schema, required: form.schema?.required?.filter((name) => name !== 'cardNumber') },
});

const CHANGED = { shouldDirty: true, shouldTouch: true, shouldValidate: true };

export interface CardNumberField {
  readonly read: () => unknown;
  readonly fillIn: (found: ScannedCardNumber) => void;
}

export const cardNumberIn = (form: RefObject<FormHandle | null>): CardNumberField => ({
  read: () => {
    const value: unknown = form.current?.getValues('cardNumber');
    // A copy: the form writes into what it holds.
    return isObject(value) ? { ...value } : value;
  },
  fillIn: (found) => form.current?.setValue('cardNumber', found, CHANGED),
});
