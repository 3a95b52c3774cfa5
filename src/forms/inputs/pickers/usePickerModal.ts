/** Opens the picker modal for an input. */
import { useMemo } from 'react';
import type { PlainObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useInputSurface } from '@/forms/inputs/kit/useInputSurface';
import { useModal } from '@/shared/ui/modals/useModal';
import { PickerModalContent } from './PickerModalContent';

interface PickerModal {
  readonly open: (pickerType: string, settings: PlainObject, onConfirm: (value: unknown) => void) => void;
  readonly close: () => void;
  readonly isOpen: () => boolean;
}

export function usePickerModal(owner: Pick<InputProps, 'onFocus' | 'onBlur'>): PickerModal {
  const { showModal, hideModal } = useModal();
  const surface = useInputSurface(owner);
  return useMemo(
    () => ({
      ...surface,
      open: (pickerType, settings, onConfirm) => {
        const answer = (value: unknown) => {
          surface.close();
          onConfirm(value);
        };
        const props = { ...settings, pickerType, onConfirm: answer, onCancel: surface.close };
        surface.open(
          (given) =>
            showModal({
              ...given,
              component: PickerModalContent,
              position: 'bottom',
              animationType: 'slide',
              backdropDismiss: true,
              props,
            }),
          hideModal,
        );
      },
    }),
    [surface, showModal, hideModal],
  );
}
