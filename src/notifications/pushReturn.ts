/**
 * While nobody is signed in, no message of the last person may appear on the phone. The server learns of a sign-out
 * only when there is a network; the push service forgets the phone as soon as there is one.
 */
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { network } from '@/platform/network';
import { push } from '@/platform/push';

const REACHABLE = 'reachable';
const SERVED = 'served';
const log = logger('pushReturn');
const notes = () => openStore(MMKV_INSTANCE_IDS.PUSH);

let returning: Promise<void> = Promise.resolve();

/** Whoever registers the phone again waits for it: the service would forget the new token. */
export const pushReturned = (): Promise<void> => returning;

/** The service has given this phone a token: without one no message of the server can arrive. */
export const isServed = (): boolean => notes().getBoolean(SERVED) === true;
/**
 * It has asked for one in vain: what arrives comes from another app on the phone, and does nothing. Of a phone on which
 * an earlier version has asked nothing is known yet.
 */
export const isUnserved = (): boolean => notes().getBoolean(SERVED) === false;
export const noteServed = (): void => notes().set(SERVED, true);

/** Called before the service is asked. */
export function notePushToken(): void {
  notes().set(REACHABLE, true);
  if (!isServed()) notes().set(SERVED, false);
}

async function giveBack(): Promise<void> {
  try {
    await push.unregister();
    notes().delete(REACHABLE);
    notes().delete(SERVED);
  } catch (cause) {
    log.info('The push token could not be given back', {}, cause);
  }
}

/** Tries with every network until the answer is called, which is at the next sign-in. */
export function returnPushToken(): () => void {
  if (!notes().getBoolean(REACHABLE)) return () => undefined;
  return network.watch(({ isConnected }) => {
    if (isConnected && notes().getBoolean(REACHABLE)) returning = returning.then(giveBack);
  });
}
