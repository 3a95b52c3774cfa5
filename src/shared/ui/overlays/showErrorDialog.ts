import { translate } from '@/core/i18n/translate';
import { type SystemDialogButton, type SystemDialogRequest, showSystemDialog } from './showSystemDialog';
import { openSupportEmail, SUPPORT_EMAIL, type SupportRequest } from './supportMail';

interface ErrorDialogRequest extends Pick<SystemDialogRequest, 'title' | 'message'> {
  readonly buttons?: 'ok' | 'okContact' | readonly SystemDialogButton[];
  /** What the mail to support is about. */
  readonly support?: SupportRequest;
}

/** Says what went wrong and, unless asked otherwise, offers to write to support. */
export function showErrorDialog({
  title = translate('err.title'),
  message,
  buttons = 'okContact',
  support,
}: ErrorDialogRequest): Promise<number> {
  const ok: SystemDialogButton = { title: translate('buttons.ok'), style: 'cancel' };
  const contact: SystemDialogButton = {
    title: translate('buttons.contactUs'),
    // Without a mail app the address is what helps.
    onPress: () =>
      void openSupportEmail(support).catch(() =>
        showSystemDialog({ title: translate('buttons.contactUs'), message: support?.to ?? SUPPORT_EMAIL }),
      ),
  };
  const shown = buttons === 'ok' ? [ok] : buttons === 'okContact' ? [ok, contact] : buttons;
  return showSystemDialog({ title, message, buttons: shown });
}
