import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showInfoToast } from '@/shared/ui/overlays/toasts';

/** Says why a bag stays as it is. While its order is on its way nothing has gone wrong: that only takes patience. */
export async function tellOfBagFailure(cause: unknown, message = errMessage(cause)): Promise<void> {
  if (AppError.is(cause, COMMERCE.BAG_LOCKED)) await showInfoToast(message);
  else await showErrorDialog({ message, buttons: 'ok' });
}
