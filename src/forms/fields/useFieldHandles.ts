import { type Ref, type RefObject, useImperativeHandle, useRef } from 'react';
import type { View } from 'react-native';
import { useRevealInScroll } from '@/forms/form/FormScrollView';
import { DEFAULT_VALIDATE_RESULT, type InputHandle } from '@/forms/inputs/kit/contract';
import type { InputType } from '@/forms/inputs/kit/inputTypes';
import { isNonTextInput, isPickerInput } from '@/forms/values/inputFacts';

type GetInput = () => InputHandle | null;

/** The owner of a field speaks to its input, also before there is one. */
export function useOwnersHandle(ref: Ref<InputHandle> | undefined, getInput: GetInput): void {
  useImperativeHandle(
    ref,
    () => ({
      focus: () => getInput()?.focus(),
      blur: () => getInput()?.blur(),
      clear: () => getInput()?.clear(),
      isFocused: () => getInput()?.isFocused() ?? false,
      validate: () => getInput()?.validate() ?? DEFAULT_VALIDATE_RESULT,
      format: () => getInput()?.format() ?? { formattedValue: '' },
      getValue: () => getInput()?.getValue() ?? '',
    }),
    [getInput],
  );
}

/** What the form does with the first mistake. */
export interface Revealed {
  focus(): void;
}

/** Brings the field into view: a text to be corrected at once, while no picker opens by itself. */
export function useReveal(
  ref: Ref<Revealed> | undefined,
  { type, getInput, unfold }: { type: InputType; getInput: GetInput; unfold?: () => void },
): RefObject<View | null> {
  const box = useRef<View>(null);
  const reveal = useRevealInScroll();
  useImperativeHandle(
    ref,
    () => ({
      focus: () => {
        unfold?.();
        if (box.current) reveal?.(box.current);
        if (!isNonTextInput(type) && !isPickerInput(type)) getInput()?.focus();
      },
    }),
    [type, getInput, unfold, reveal],
  );
  return box;
}
