/** What is known about the device and the build, fixed for the life of the process. */
import { logger } from '@/core/log/logger';
import { buildSettings } from '@/core/settings/buildSettings';
import { deviceFacts } from '@/platform/device';

const log = logger('Device');

export const Platform = { IOS: 'ios', ANDROID: 'android' } as const;
export type Platform = (typeof Platform)[keyof typeof Platform];

export const OS: Platform = deviceFacts.platform;
export const IS_IOS = OS === Platform.IOS;
export const IS_ANDROID = OS === Platform.ANDROID;

export const hardware = {
  id: deviceFacts.id,
  name: deviceFacts.name,
  brand: deviceFacts.brand,
  model: deviceFacts.model,
  isIPad: IS_IOS && deviceFacts.isTablet,
  isSimulator: deviceFacts.isEmulator,
  hasNotch: deviceFacts.hasNotch,
  hasDynamicIsland: deviceFacts.hasDynamicIsland,
} as const;

export const app = {
  id: deviceFacts.packageId,
  version: deviceFacts.appVersion,
  env: buildSettings.environment,
  isProduction: buildSettings.isProduction,
  /** Builds for China carry one more part in their version: 6.4.0.86. */
  isCN: deviceFacts.appVersion.endsWith('.86'),
  isTest: deviceFacts.packageId.includes(buildSettings.testPackageId),
} as const;

const CHINESE_BRANDS = ['xiaomi', 'huawei', 'honor', 'oppo', 'vivo', 'zte', 'meizu', 'oneplus'];

export const IS_CN_BRAND = CHINESE_BRANDS.includes(deviceFacts.brand.toLowerCase());
export const HAS_GOOGLE_SERVICE = deviceFacts.hasGoogleServices;

/** Texts follow the system's font scale within these bounds. */
export const MIN_FONT_SCALE = 0.8;
export const MAX_FONT_SCALE = 1.2;

let totalMemoryMB: number | null = null;

async function readTotalMemory(): Promise<number | null> {
  try {
    totalMemoryMB = Math.round((await deviceFacts.totalMemory()) / 1024 ** 2);
  } catch (cause) {
    log.warn('Could not get memory info', {}, cause);
  }
  return totalMemoryMB;
}

const totalMemoryRead = readTotalMemory();

/** Null where the system does not tell. */
export const getTotalMemoryMB = (): Promise<number | null> => totalMemoryRead;

/** The same without waiting: null also while the answer is still on its way. */
export const peekTotalMemoryMB = (): number | null => totalMemoryMB;
