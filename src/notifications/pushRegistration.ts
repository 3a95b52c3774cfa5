/** Keeps telling the server where this phone gets its messages. */
import { type EventBus, emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { oneAtATime } from '@/core/util/timing';
import { deviceFacts } from '@/platform/device';
import { network } from '@/platform/network';
import { call } from '@/remote/service';
import {
  forgetToken,
  getPlatformPushProvider,
  getToken,
  hasTokenChanged,
  storeToken,
} from '@/settings/installation/pushTokens';
import { createProvider } from './providers/providers';

const EMITTER = 'tokenStorage';
const log = logger(EMITTER);

interface Registration {
  /** Also tells of a token that the server should know. */
  readonly force?: boolean;
  readonly signal?: AbortSignal;
}

/** Without a network the server is told later. */
async function register(provider: string, token: string | null, signal?: AbortSignal): Promise<string> {
  const deviceId = await deviceFacts.uniqueId();
  const data = { provider, token: token ?? '', deviceId };
  const deferrable = { operation: 'token_sync', data, options: { priority: 'high' } } as const;
  const record = { token, modifiedAt: new Date().toISOString() };
  await call('Installations', 'register', { tokens: { [provider]: record } }, { deferrable, signal });
  return record.modifiedAt;
}

async function replace(provider: string, token: string, { force, signal }: Registration): Promise<void> {
  if (signal?.aborted || !(force || hasTokenChanged(provider, token))) return;
  try {
    const modifiedAt = await register(provider, token, signal);
    // Stored after the sign-out, it would pass for the next person's.
    if (!signal?.aborted) storeToken(provider, { token, modifiedAt });
  } catch (cause) {
    if (!signal?.aborted) log.warn('Token sync failed', { provider }, cause);
  }
  if (signal?.aborted || provider === 'notifee') return;
  const told = { provider, token, deviceId: await deviceFacts.uniqueId(), timestamp: new Date().toISOString() };
  globalEventEmitter.emit(Events.NOTIFICATION_TOKEN_UPDATED, told, EMITTER);
}

let turn: Promise<void> = Promise.resolve();

/** Registers a token and keeps it, one after the other: the same one is often told twice at once. Never fails. */
export function setToken(provider: string, token: string, options: Registration = {}): Promise<void> {
  turn = turn
    .then(() => replace(provider, token, options))
    .catch((cause: unknown) => {
      log.error('Failed to set token', { provider }, cause);
    });
  return turn;
}

/** The server sends nothing there any more. */
export async function deleteToken(provider: string): Promise<void> {
  if (!getToken(provider)) return;
  forgetToken(provider);
  await register(provider, null);
}

/** Null without one, and when the phone doesn't say. */
export async function getAndroidPushToken(provider: string): Promise<string | null> {
  try {
    return await (await createProvider(provider)).getToken();
  } catch (cause) {
    log.info('The phone has no push token', { provider }, cause);
    return null;
  }
}

export async function syncCurrentPushToken(options: Registration = {}): Promise<void> {
  const provider = getPlatformPushProvider();
  const token = options.signal?.aborted ? null : await getAndroidPushToken(provider);
  if (token) await setToken(provider, token, options);
}

/** For whoever keeps tokens of their own. */
export function emitTokenUpdated(provider: string, token: string, modifiedAt?: string): void {
  const now = new Date().toISOString();
  emitSystemEvent(Events.TOKEN_UPDATED, {
    provider,
    token: { token, modifiedAt: modifiedAt ?? now },
    updatedAt: now,
  });
}

/** Until the answer is called. */
export function followPushToken(bus: EventBus): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  const renew = oneAtATime(() => syncCurrentPushToken({ signal }));
  const renewAnyway = (): void => void syncCurrentPushToken({ force: true, signal });
  const checkPermission = (): void =>
    void getPartyServices()
      .permissionRepository.checkPermission(PermissionFeature.NOTIFICATIONS)
      .catch((cause: unknown) => log.debug('The permission to notify was not read', {}, cause));
  const stops = [
    bus.on(Events.NOTIFICATION_TOKEN_REFRESHED, ({ tokenData: { provider, token } }) =>
      setToken(provider, token, { signal }),
    ),
    bus.on(Events.APP_FOREGROUNDED, renew),
    bus.on<string>(Events.PERMISSION_REQUESTED, (answer) => {
      const { feature, granted } = answer as { feature: string; granted: boolean };
      if (feature === PermissionFeature.NOTIFICATIONS && granted) void renew();
    }),
    bus.on(Events.PERSON_AUTHENTICATED, renewAnyway),
    bus.on(Events.APP_REINSTALL_AUTHENTICATED, renewAnyway),
    bus.on(Events.DEVICE_SETTINGS_CHANGED, checkPermission),
    network.watch(({ isConnected }) => isConnected && checkPermission()),
  ];
  void renew();
  return () => {
    ended.abort();
    for (const stop of stops) stop();
  };
}
