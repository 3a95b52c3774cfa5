/** What screens ask of the device before they draw: how fast it is, and whether it knows passkeys. */
import { isPlatformSupported } from '@/account/passkeys/support';
import { PerformanceType } from '@/core/device/performance';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { setPasskeyCapable, setPerformanceLevel } from '@/data/store/slices/device';
import { store } from '@/data/store/store';
import type { DeviceCapabilityService } from '@/settings/capabilities/service';
import { CapabilityType } from '@/settings/capabilities/vocabulary';

const log = logger('deviceCapabilities');

let isFollowing = false;

/** Passkeys can turn out to be missing only when one is to be made. */
function followPasskeys(): void {
  if (isFollowing) return;
  isFollowing = true;
  globalEventEmitter.on(Events.PASSKEY_CAPABILITIES_CHECKED, ({ supported }) => {
    if (supported === false) store.dispatch(setPasskeyCapable(false));
  });
}

/** Never fails: a device that can't be measured counts as an average one without passkeys. */
export async function detectDeviceCapabilities(
  service: Pick<DeviceCapabilityService, 'getCapabilityByType'>,
): Promise<void> {
  followPasskeys();
  let level: PerformanceType = PerformanceType.MID;
  let hasPasskeys = false;
  try {
    const [performance, isSupported] = await Promise.all([
      service.getCapabilityByType(CapabilityType.PERFORMANCE),
      isPlatformSupported().catch(() => false),
    ]);
    level = performance?.support[0] ?? level;
    hasPasskeys = isSupported;
  } catch (cause) {
    log.warn('Device capability detection failed, using defaults', {}, cause);
  }
  store.dispatch(setPerformanceLevel(level));
  store.dispatch(setPasskeyCapable(hasPasskeys));
}
