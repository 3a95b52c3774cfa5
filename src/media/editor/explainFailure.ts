import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { getErrorMessage } from './editorError';

const log = logger('ImageEditor');

/** Offers another picture where there can be one. Whoever hears of the failure later needn't tell of it again. */
export async function handleError(error: unknown, onTryAnother?: () => void, onCancel?: () => void): Promise<void> {
  log.error('ImageEditor error', error);
  const isOffline = AppError.is(error, NETWORK.NETWORK_OFFLINE);
  const pressed = await showErrorDialog({
    title: isOffline ? translate('err.network_required') : undefined,
    message: getErrorMessage(error),
    buttons: [
      ...(onTryAnother ? [{ title: translate('buttons.tryAnotherImage') }] : []),
      { title: translate('buttons.cancel'), style: 'cancel' },
    ],
  });
  if (error instanceof AppError) error.details.isTold = true;
  if (onTryAnother && pressed === 0) onTryAnother();
  else onCancel?.();
}
