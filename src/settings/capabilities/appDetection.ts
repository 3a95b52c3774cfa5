import { logger } from '@/core/log/logger';
import { addressOf } from '@/platform/address';
import { deviceFacts } from '@/platform/device';
import { links } from '@/platform/links';

const log = logger('appDetection');

/** By the package where this build can look for packages, else by the links that the app opens. Never fails. */
export async function checkAppInstalled(uriScheme: string, packageName?: string): Promise<boolean> {
  // An iPhone has no packages.
  const isAsked = packageName && deviceFacts.platform === 'android';
  if (isAsked && !deviceFacts.canCheckPackages) {
    log.warn('AppCheckBridge unavailable, falling back to URI scheme', { uriScheme });
  } else if (isAsked) {
    try {
      return await deviceFacts.isPackageInstalled(packageName);
    } catch (error) {
      log.warn(`Android app check failed for ${packageName}, using fallback`, {}, error);
    }
  }
  try {
    return await links.canOpen(addressOf(uriScheme));
  } catch (error) {
    log.warn(`URI scheme check failed for ${uriScheme}`, {}, error);
    return false;
  }
}
