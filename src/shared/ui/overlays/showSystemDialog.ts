import { translate } from '@/core/i18n/translate';
import { showAlert } from '@/platform/alert';
import type { AlertButton } from '@/platform/alert/types';
import { NO_CHOICE } from './showDialog';

export interface SystemDialogButton extends Omit<AlertButton, 'text'> {
  readonly title: string;
}

export interface SystemDialogRequest {
  readonly title?: string;
  readonly message?: string;
  /** At most three. */
  readonly buttons?: readonly SystemDialogButton[];
  /** The way back or a tap beside it closes it, too; by itself only an alert without buttons of its own. */
  readonly cancelable?: boolean;
}

/** The system's own alert. Resolves with the index of the pressed button, or with -1. */
export function showSystemDialog({
  title = '',
  message = '',
  buttons = [],
  cancelable = buttons.length === 0,
}: SystemDialogRequest): Promise<number> {
  const shown = buttons.length > 0 ? buttons : [{ title: translate('buttons.ok', { defaultValue: 'OK' }) }];
  return new Promise((resolve) => {
    showAlert({
      title,
      message,
      buttons: shown.map(({ title: text, style, isPreferred, onPress }: SystemDialogButton, index) => ({
        text,
        style,
        isPreferred,
        onPress() {
          resolve(index);
          onPress?.();
        },
      })),
      cancelable,
      onDismiss: () => resolve(NO_CHOICE),
    });
  });
}
