/** Which component takes which kind of value. */
import type { InputComponent } from './kit/contract';
import { HiddenInput } from './kit/HiddenInput';
import type { InputType } from './kit/inputTypes';
import { OrvikTextInput } from './kit/OrvikTextInput';

/** Whatever has no line here is typed as text. */
const INPUT_COMPONENTS: Readonly<Partial<Record<InputType, InputComponent>>> = {
  hidden: HiddenInput,
};

export const getInputComponent = (type: InputType): InputComponent =>
  (Object.hasOwn(INPUT_COMPONENTS, type) && INPUT_COMPONENTS[type]) || OrvikTextInput;
