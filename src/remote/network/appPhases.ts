/**
 * Announces when the app leaves the foreground and when it comes back. Some followers want to
 * know how long it was away, others whether they can use the network at once.
 */

import { OS } from '@/core/device/deviceFacts';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';

const EMITTER = 'AppPhases';

/** Returns the function that ends it. */
export function announceAppPhases(isNetworkAvailable: () => boolean): () => void {
  // By the device's clock: the monotonic one may stand still while the phone sleeps, and the
  // corrected one may jump at the first reply after it.
  let leftAt = appState.current === 'background' ? clock.deviceNow() : null;
  return appState.watch((phase) => {
    if (phase === 'background' && leftAt === null) {
      leftAt = clock.deviceNow();
      globalEventEmitter.emit(Events.APP_PAUSE, {}, EMITTER);
      globalEventEmitter.emit(Events.APP_BACKGROUNDED, { platform: OS }, EMITTER);
    } else if (phase === 'active' && leftAt !== null) {
      const away = clock.deviceNow() - leftAt;
      leftAt = null;
      globalEventEmitter.emit(Events.APP_RESUME, { away }, EMITTER);
      globalEventEmitter.emit(Events.APP_FOREGROUND, { away }, EMITTER);
      globalEventEmitter.emit(Events.APP_FOREGROUNDED, { networkAvailable: isNetworkAvailable() }, EMITTER);
    }
  });
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Milliseconds. */
    [Events.APP_RESUME]: { away: number };
    [Events.APP_FOREGROUND]: { away: number };
    [Events.APP_FOREGROUNDED]: { networkAvailable: boolean };
    [Events.APP_BACKGROUNDED]: { platform: string };
  }
}
