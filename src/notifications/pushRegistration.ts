import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { oneAtATime } from '@/core/util/timing';
import { push } from '@/platform/push';
import { call } from '@/remote/service';
import { getPlatformPushProvider, getToken, storeToken } from '@/settings/installation/pushTokens';
import { notePushToken, pushReturned } from './pushReturn';

const EMITTER = 'tokenStorage';
const log = logger(EMITTER);

async function register(bus: EventBus, signal: AbortSignal): Promise<void> {
  const provider = getPlatformPushProvider();
  // In China phones have another service, whose client the app doesn't bring yet.
  if (provider !== 'fcm' || signal.aborted) return;
  try {
    await pushReturned();
    notePushToken();
    const token = await push.register();
    if (signal.aborted || !token || getToken(provider)?.token === token) return;
    const record = { token, modifiedAt: new Date().toISOString() };
    const deferrable = { operation: 'token_sync', data: { provider, token }, options: { priority: 'high' } } as const;
    await call('Installations', 'register', { tokens: { [provider]: record } }, { deferrable, signal });
    // Stored after the sign-out, it would pass for the next person's.
    if (signal.aborted) return;
    storeToken(provider, record);
    bus.emit(Events.NOTIFICATION_TOKEN_UPDATED, { provider }, EMITTER);
  } catch (cause) {
    if (!signal.aborted) log.warn('Token sync failed', { provider }, cause);
  }
}

/** Keeps telling the server where this phone gets its messages, until the answer is called. */
export function followPushToken(bus: EventBus): () => void {
  const ended = new AbortController();
  const renew = oneAtATime(() => register(bus, ended.signal));
  const stops = [
    push.watchToken(renew),
    bus.on(Events.APP_FOREGROUNDED, renew),
    bus.on<string>(Events.PERMISSION_REQUESTED, (answer) => {
      const { feature, granted } = answer as { feature: string; granted: boolean };
      if (feature === PermissionFeature.NOTIFICATIONS && granted) void renew();
    }),
  ];
  void renew();
  return () => {
    ended.abort();
    for (const stop of stops) stop();
  };
}
