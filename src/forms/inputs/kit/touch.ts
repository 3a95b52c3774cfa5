import type { InputHandle } from './contract';

/** For inputs that are only tapped: there is nothing to type into, so the focus stays where it is. */
export const NO_FOCUS: Pick<InputHandle, 'focus' | 'blur' | 'isFocused'> = {
  focus: () => undefined,
  blur: () => undefined,
  isFocused: () => false,
};
