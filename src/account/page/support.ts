import { translate } from '@/core/i18n/translate';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { openSupportEmail, SUPPORT_EMAIL, type SupportRequest } from '@/shared/ui/overlays/supportMail';

/** Where no app takes mails, the address is what helps. */
export const writeToSupport = (request: SupportRequest): Promise<unknown> =>
  openSupportEmail(request).catch(() =>
    showSystemDialog({ title: translate('buttons.contactUs'), message: SUPPORT_EMAIL }),
  );
