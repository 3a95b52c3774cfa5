/** Making the account's passkey on this phone, and removing it. People are told what went wrong. */
import { createPasskeyService, type PasskeyService } from '@/account/passkeys/passkeyService';
import { toAppError } from '@/core/errors/appError';
import { PASSKEY } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';

const log = logger('PasskeySetup');

async function attempt(work: (service: PasskeyService) => Promise<boolean>): Promise<boolean> {
  if (!requireNetwork()) return false;
  const { eventEmitter, remoteService } = getPartyServices();
  const service = createPasskeyService(eventEmitter, remoteService);
  try {
    await service.initialize();
    const isDone = await work(service);
    feel(
      isDone ? 'notificationSuccess' : 'notificationError',
      isDone ? 'passkey_setup_success' : 'passkey_setup_failed',
    );
    if (!isDone) void showErrorDialog({ message: errMessage(PASSKEY.PASSKEY_SETUP_FAILED), buttons: 'ok' });
    return isDone;
  } catch (cause) {
    const failure = toAppError(cause);
    if (failure.code === PASSKEY.PASSKEY_USER_CANCELLED) return false;
    log.error('Passkey not changed', failure);
    feel('notificationError', 'passkey_setup_failed');
    void showErrorDialog({ message: errMessage(failure), buttons: 'ok' });
    return false;
  } finally {
    await service.dispose();
  }
}

export const setUpPasskey = (userId: string): Promise<boolean> =>
  attempt(async (service) => (await service.register({ userId })).success);

export const removePasskey = (userId: string): Promise<boolean> =>
  attempt(async (service) => {
    await service.remove({ userId });
    return true;
  });
