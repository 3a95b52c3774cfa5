/** The sign-in with a passkey, asked for by its button or tried at the start. */
import { hasAvailablePasskeys } from '@/account/passkeys/mappings';
import { createPasskeyService, type PasskeySignInOptions } from '@/account/passkeys/passkeyService';
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { PASSKEY, UNKNOWN } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { hasPartyServices, type ReceptionServices } from '@/core/services';
import { call } from '@/remote/service';
import { isAutoLoginDisabled } from '../state/autoLogin';

const SOURCE = 'autoLogin';
/** Nobody can leave the splash. After the phone's sheet it waits twice: for the server's word and for the profile. */
const PATIENCE_MS = 5000;
const EXPECTED: ReadonlySet<string> = new Set([PASSKEY.PASSKEY_USER_CANCELLED, PASSKEY.PASSKEY_TIMEOUT]);
const log = logger('AutoLogin');

/** Answers the token of the person whom the phone and the server have recognised. */
export async function provePasskey(eventEmitter: EventBus, options?: PasskeySignInOptions): Promise<string> {
  const service = createPasskeyService(eventEmitter, { call });
  await service.initialize();
  try {
    const { success, token } = await service.authenticate(options);
    if (success && token) return token;
    throw new AppError({ code: UNKNOWN.UNKNOWN_GENERIC, source: Source.BACKEND, message: 'Passkey not verified' });
  } finally {
    await service.dispose();
  }
}

let isPending = false;

/** From the start of an attempt until it fails: after a success onboarding is on its way out. */
export const isPasskeyAuthPending = (): boolean => isPending;

type AutoLoginServices = Pick<ReceptionServices, 'eventEmitter' | 'receptionService'>;

async function signIn({ eventEmitter, receptionService }: AutoLoginServices): Promise<boolean> {
  // The last sign-in broke off on its way to the wallet: the next one is the person's to begin.
  if (hasPartyServices() || isAutoLoginDisabled() || !(await hasAvailablePasskeys())) return false;
  const options = { skipAvailabilityCheck: true, patienceMs: PATIENCE_MS };
  await receptionService.signIn(await provePasskey(eventEmitter, options));
  await receptionService.completeReceptionForReturningUser();
  return true;
}

/** Answers whether the app is on its way to the wallet; without that the first screen follows, and says nothing. */
export async function tryPasskeyAutoLogin(services: AutoLoginServices): Promise<boolean> {
  const announce = (pending: boolean) => {
    isPending = pending;
    services.eventEmitter.emit(Events.PASSKEY_AUTH_STATE_CHANGED, { pending }, SOURCE);
  };
  announce(true);
  let isSignedIn = false;
  try {
    isSignedIn = await signIn(services);
  } catch (cause) {
    if (!EXPECTED.has(toAppError(cause).code)) {
      log.warn('Unexpected error during passkey authentication', {}, cause);
    }
  }
  if (!isSignedIn) announce(false);
  return isSignedIn;
}
