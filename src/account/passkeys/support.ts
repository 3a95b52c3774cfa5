import { HAS_GOOGLE_SERVICE, IS_ANDROID } from '@/core/device/deviceFacts';
import { logger } from '@/core/log/logger';
import { passkeys } from '@/platform/passkeys';

const log = logger('PasskeySupport');

/** Android keeps passkeys with Google's services, which not every phone has. */
export async function isPlatformSupported(): Promise<boolean> {
  try {
    return passkeys.isSupported() && (HAS_GOOGLE_SERVICE || !IS_ANDROID);
  } catch (cause) {
    log.warn('Platform support check failed', {}, cause);
    return false;
  }
}
