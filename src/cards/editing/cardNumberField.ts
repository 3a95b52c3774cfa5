/** The card's number in a form, for what reads it off the card itself or off a photo. */
import type { RefObject } from 'react';
import { isObject } from '@/core/util/objects';
import type { FormHandle } from '@/forms/form/BaseForm';
import type { ScannedCardNumber } from '@/forms/scannedCardNumber';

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
