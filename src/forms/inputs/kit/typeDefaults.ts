/** What a kind of text needs of its keyboard and of the phone's autofill, unless the field says otherwise. */
import type { InputProps } from './contract';
import { InputType } from './inputTypes';

const NOT_A_SENTENCE = { autoCapitalize: 'none', autoCorrect: false } as const;

export const InputProperties: Readonly<Partial<Record<InputType, Partial<InputProps>>>> = {
  [InputType.TEXTAREA]: { multiline: true },
  [InputType.EMAIL]: { ...NOT_A_SENTENCE, keyboardType: 'email-address', autoComplete: 'email' },
  [InputType.PASSWORD]: { ...NOT_A_SENTENCE, secureTextEntry: true, autoComplete: 'current-password' },
  [InputType.URL]: { ...NOT_A_SENTENCE, keyboardType: 'url', autoComplete: 'url' },
  [InputType.SEARCH]: { ...NOT_A_SENTENCE, returnKeyType: 'search', inputMode: 'search' },
  [InputType.NUMBER]: { keyboardType: 'decimal-pad' },
};
