/** Opens the picker modal for an input, once at a time, and tells it of the focus. */
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { PlainObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useModal } from '@/shared/ui/modals/useModal';
import { useBrandMasterId } from '@/shared/ui/theme/ThemeProvider';
import { PickerModalContent } from './PickerModalContent';

interface PickerModal {
  readonly open: (pickerType: string, settings: PlainObject, onConfirm: (value: unknown) => void) => void;
  readonly close: () => void;
  readonly isOpen: () => boolean;
}

export function usePickerModal({ onFocus, onBlur }: Pick<InputProps, 'onFocus' | 'onBlur'>): PickerModal {
  const { showModal, hideModal } = useModal();
  const masterId = useBrandMasterId() ?? undefined;
  const latest = useRef({ masterId, onFocus, onBlur });
  useLayoutEffect(() => {
    latest.current = { masterId, onFocus, onBlur };
  });

  const modal = useMemo<PickerModal>(() => {
    let shown: Promise<string> | null = null;
    const close = () => void shown?.then(hideModal);
    return {
      close,
      isOpen: () => shown !== null,
      open: (pickerType, settings, onConfirm) => {
        if (shown) return;
        const owner = latest.current;
        owner.onFocus?.({});
        shown = showModal({
          component: PickerModalContent,
          masterId: owner.masterId,
          position: 'bottom',
          animationType: 'slide',
          backdropDismiss: true,
          onClose: () => {
            shown = null;
            latest.current.onBlur?.({});
          },
          props: {
            ...settings,
            pickerType,
            onConfirm: (value: unknown) => {
              close();
              onConfirm(value);
            },
            onCancel: close,
          },
        });
      },
    };
  }, [showModal, hideModal]);
  // What is chosen there would go nowhere.
  useEffect(() => modal.close, [modal]);
  return modal;
}
