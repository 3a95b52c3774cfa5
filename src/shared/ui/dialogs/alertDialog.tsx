/** A browser's alerts, which look like every other dialog there. */
import type { AlertButton, AlertRequest } from '@/platform/alert/types';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { answerColor } from './answerColor';
import { Dialog } from './Dialog';

interface AlertDialogProps extends Pick<AlertRequest, 'title' | 'message' | 'buttons'> {
  readonly onAnswer: (button: AlertButton) => void;
  readonly onClose: () => void;
}

function AlertDialog({ title, message, buttons, onAnswer, onClose }: AlertDialogProps) {
  return (
    <Dialog
      title={title}
      message={message}
      buttons={buttons.map((button) => ({
        title: button.text,
        color: answerColor(button, buttons),
        onPress: () => {
          onAnswer(button);
          onClose();
        },
      }))}
    />
  );
}

/** What the Escape key stands for: the button that changes nothing, or the only one. */
const quietButton = (buttons: readonly AlertButton[]): AlertButton | undefined =>
  buttons.find(({ style }) => style === 'cancel') ?? (buttons.length === 1 ? buttons[0] : undefined);

export function showAlertDialog({ title, message, buttons, cancelable, onDismiss }: AlertRequest): void {
  let answer = onDismiss;
  const showing = ModalManager.showModal({
    component: AlertDialog,
    props: {
      title,
      message,
      buttons,
      onAnswer: ({ onPress }) => {
        answer = onPress;
      },
    },
    position: 'center',
    backdropDismiss: cancelable,
    onBack: async () => {
      const quiet = quietButton(buttons);
      if (!cancelable && !quiet) return;
      if (!cancelable) answer = quiet?.onPress;
      ModalManager.hideModal(await showing);
    },
    onClose: () => answer?.(),
  });
}
