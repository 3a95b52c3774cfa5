/** Opens the picker modal for an input. Its content is given: it is big, and the first screen does without. */
import { type FunctionComponent, useMemo } from 'react';
import type { PlainObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useInputSurface } from '@/forms/inputs/kit/useInputSurface';
import type { PickerContentProps } from '@/shared/ui/modals/pickerModal';
import { useModal } from '@/shared/ui/modals/useModal';

export type PickerContent = FunctionComponent<PickerContentProps>;

export interface PickerSurface {
  /**
   * `settings` become props of the content; `onConfirm` runs after the surface was told to close.
   */
  readonly open: (pickerType: string, settings: PlainObject, onConfirm: (value: unknown) => void) => void;
  readonly close: () => void;
  readonly isOpen: () => boolean;
}

export function usePickerSurface(
  owner: Pick<InputProps, 'onFocus' | 'onBlur'>,
  component: PickerContent | undefined,
): PickerSurface {
  const { showModal, hideModal } = useModal();
  const surface = useInputSurface(owner);
  // `open` replaces the surface's own, while `close` and `isOpen` are passed on as they are.
  return useMemo(
    () => ({
      ...surface,
      open: (pickerType, settings, onConfirm) => {
        // Without content a call to open does nothing, and the owner gets no answer.
        if (!component) return;
        // Closing comes first, so whatever the owner does with the value happens after the picker
        // has been dismissed.
        const answer = (value: unknown) => {
          surface.close();
          onConfirm(value);
        };
        // The spread stands first so that settings with the same names can't replace the two
        // callbacks, without which the modal's answer wouldn't close the surface.
        const props = { ...settings, pickerType, onConfirm: answer, onCancel: surface.close };
        surface.open(
          (given) =>
            showModal({
              ...given,
              component,
              position: 'bottom',
              animationType: 'slide',
              backdropDismiss: true,
              props,
            }),
          hideModal,
        );
      },
    }),
    [surface, component, showModal, hideModal],
  );
}
