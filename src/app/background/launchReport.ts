/**
 * Tells the backend that the person has opened the app, at each start of the signed-in mode and
 * when they come back after a while. The answer may renew the sign-in, and names the versions that
 * an update is offered by.
 *
 * A report belongs to the sign-in that it was begun in: an answer that comes after the sign-out
 * must neither bring back the token nor end the session of whoever has signed in since.
 */

import { createAppLaunchProvider } from '@/account/operations';
import { AppError } from '@/core/errors/appError';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getText, type PlainObject } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Installation } from '@/data/records/device/installation';
import { call, renewToken, setAuthToken } from '@/remote/service';
import { getInstallationContext } from '@/settings/installation/context';
import { Lifetime } from '../services/lifetime';
import { checkForUpdates } from './updateCheck';

const SOURCE = 'AppLaunchTracker';
/** A shorter absence is part of the same visit. */
const NEW_VISIT_AFTER_MS = 180_000;

const REFUSED_KEY = 'signIn.refused';

const log = logger(SOURCE);
/** Outlive the process: the next visit can be another start. */
const notes = openStore(MMKV_INSTANCE_IDS.VERSION);

let tracking: Lifetime | null = null;

/** Call when it is known which notification brought the person here. */
export function trackAppLaunch(): void {
  // The mode may have ended while the notifications started.
  if (tracking || !hasPartyServices()) return;
  const session = new Lifetime();
  const follow = ({ away }: { away: number }): void => {
    if (away <= NEW_VISIT_AFTER_MS) return;
    log.info(`Back after ${Math.round(away / 1000)} s`);
    void report(session, Date.now() - away);
  };
  session.atEnd(
    globalEventEmitter.on(Events.APP_RESUME, follow),
    globalEventEmitter.on(Events.AUTH_USER_LOGOUT, () => {
      notes.delete(REFUSED_KEY);
      cleanupLaunchTracker();
    }),
  );
  tracking = session;
  void report(session);
}

export function cleanupLaunchTracker(): void {
  tracking?.end();
  tracking = null;
}

async function report(session: Lifetime, leftAt?: number): Promise<void> {
  try {
    const notificationId = getPartyServices().notificationManager.consumeLaunchTap(leftAt);
    const request = await session.wait(describeLaunch(notificationId));
    const answer = await session.wait(createAppLaunchProvider({ call }).launch(request, { signal: session.signal }));
    notes.delete(REFUSED_KEY);
    const token = getText(answer, 'token');
    if (token) {
      if (!hasExpiry(token)) {
        globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'invalid_session' }, SOURCE);
        return;
      }
      await session.wait(setAuthToken(token));
    }
    const latestVersion = getText(answer, 'latestVersion');
    if (!latestVersion) return;
    const update = checkForUpdates(latestVersion, getText(answer, 'minimumVersion'));
    if (update) globalEventEmitter.emit(Events.UPDATE_AVAILABLE, update, SOURCE);
  } catch (cause) {
    if (session.isOver) return;
    log.warn('App launch tracking failed (non-critical)', {}, cause);
    if (isRefused(cause)) await doubtSignIn(session);
  }
}

const isRefused = (cause: unknown): boolean => cause instanceof AppError && cause.statusCode === 401;

/**
 * The account may have been deleted on another phone. A server in trouble refuses people, too, and a sign-out takes
 * what they have not sent yet: so only a second visit at which there is no new token either ends the session.
 */
async function doubtSignIn(session: Lifetime): Promise<void> {
  try {
    await session.wait(renewToken());
  } catch (cause) {
    if (session.isOver || !isRefused(cause)) return;
    if (notes.getBoolean(REFUSED_KEY)) {
      globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'invalid_session' }, SOURCE);
    } else notes.set(REFUSED_KEY, true);
  }
}

function hasExpiry(token: string): boolean {
  const exp = decodeJWT(token)?.exp;
  return typeof exp === 'number' && exp > 0;
}

async function describeLaunch(initialNotificationId: string | null): Promise<PlainObject> {
  const context = await getInstallationContext();
  const { appList = [], geo = null, payments } = (await readInstallation()) ?? {};
  const { id, app } = context;
  log.info('Calling launch API', { id, version: app.version, initialNotificationId });
  return {
    installation: {
      ...context,
      appList: [...appList],
      geo: toPlainObject(geo),
      payments: toPlainObject(payments ?? {}),
    },
    at: Date.now(),
    ...(initialNotificationId !== null && { initialNotificationId }),
  };
}

async function readInstallation(): Promise<Partial<Installation> | null> {
  try {
    return await getPartyServices().installationRepository.getCurrentInstallation();
  } catch {
    return null;
  }
}
