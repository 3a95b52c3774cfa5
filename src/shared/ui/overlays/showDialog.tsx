import { Dialog, type DialogButton, type DialogProps } from '@/shared/ui/dialogs/Dialog';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { Origin } from '@/shared/ui/modals/types';
import { useReadingTime } from '@/shared/ui/primitives/tapGuard';

interface AskingButton extends DialogButton {
  /** Takes no tap before people can have read what it is for. */
  readonly isToBeRead?: boolean;
}

interface DialogRequest extends Omit<DialogProps, 'onClose' | 'buttons'>, Origin {
  readonly buttons?: readonly AskingButton[];
  /** Without it, a tap beside the dialog closes it when no buttons are given. */
  readonly backdropDismiss?: boolean;
  /** Only a button closes it. */
  readonly disableBack?: boolean;
}

/** The answer when a dialog or sheet was closed without a choice. */
export const NO_CHOICE = -1;

interface AnsweringDialogProps extends Omit<DialogProps, 'buttons'>, Pick<DialogRequest, 'buttons'> {
  readonly onAnswer: (index: number, act: () => unknown) => void;
  readonly onClose: () => void;
}

/** Its buttons close it from the inside, which also works before anybody knows its id. */
function AnsweringDialog({ buttons, onAnswer, onClose, ...dialog }: AnsweringDialogProps) {
  const isRead = useReadingTime(buttons?.some(({ isToBeRead }) => isToBeRead) === true);
  const answering = buttons?.map(
    ({ isToBeRead = false, ...button }, index): DialogButton => ({
      ...button,
      ...(isToBeRead && !isRead && { disabled: true, disableAutoDisabledStyle: true }),
      onPress(event) {
        onAnswer(index, () => button.onPress?.(event));
        onClose();
      },
    }),
  );
  return <Dialog {...dialog} buttons={answering} onClose={onClose} />;
}

/** Resolves with the index of the pressed button, or with -1. What the button does begins when the dialog has left. */
export function showDialog(request: DialogRequest): Promise<number> {
  const { backdropDismiss = request.buttons === undefined, disableBack, speaker, isForOthers, ...dialog } = request;
  return new Promise((resolve) => {
    let act: (() => unknown) | undefined;
    void ModalManager.showModal({
      component: AnsweringDialog,
      props: {
        ...dialog,
        onAnswer(index, chosen) {
          act = chosen;
          resolve(index);
        },
      },
      position: 'center',
      speaker,
      isForOthers,
      backdropDismiss,
      disableBack,
      onClose: () => resolve(NO_CHOICE),
      onAfterClose: () => void act?.(),
    });
  });
}
