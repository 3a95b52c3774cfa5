import {
  applicationId,
  getAndroidId,
  getIosIdForVendorAsync,
  nativeApplicationVersion,
  nativeBuildVersion,
} from 'expo-application';
import { getBatteryLevelAsync } from 'expo-battery';
import * as Device from 'expo-device';
import { getIpAddressAsync } from 'expo-network';
import { Dimensions, PixelRatio, Platform, StatusBar } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import { appCheck } from '../nativeModules';
import type { DeviceFacts } from './types';

const IS_ANDROID = Platform.OS === 'android';

/** Status bars are 24 points high; a notch or a camera hole makes them higher, and the island of newer iPhones still more. */
const PLAIN_STATUS_BAR = 24;
const NOTCHED_STATUS_BAR = 50;
const statusBar = (IS_ANDROID ? StatusBar.currentHeight : initialWindowMetrics?.insets.top) ?? 0;

const GOOGLE_SERVICES = 'com.google.android.gms';

const { width, height } = Dimensions.get('screen');
/** On iPhones a build for China says so in its own number, since their versions have no room for it. */
const ending = IS_ANDROID ? '' : (/\.86$/.exec(nativeBuildVersion ?? '')?.[0] ?? '');
const id = IS_ANDROID ? getAndroidId() : '';
const name = Device.deviceName ?? '';

export const deviceFacts: DeviceFacts = {
  platform: IS_ANDROID ? 'android' : 'ios',
  id,
  name,
  osName: Device.osName ?? '',
  osVersion: Device.osVersion ?? '',
  brand: Device.brand ?? '',
  model: Device.modelName ?? '',
  manufacturer: Device.manufacturer ?? '',
  isEmulator: !Device.isDevice,
  isTablet: Device.deviceType === Device.DeviceType.TABLET,
  hasNotch: statusBar > PLAIN_STATUS_BAR,
  hasDynamicIsland: !IS_ANDROID && statusBar > NOTCHED_STATUS_BAR,
  // Most phones have them: a build that cannot look must not lock anyone out of push and maps.
  hasGoogleServices: IS_ANDROID && (appCheck?.isPackageInstalled(GOOGLE_SERVICES) ?? true),
  packageId: applicationId ?? '',
  appVersion: nativeApplicationVersion ? nativeApplicationVersion + ending : '',
  buildNumber: nativeBuildVersion ?? '',
  pixelRatio: PixelRatio.get(),
  screen: { width, height },
  canCheckPackages: appCheck !== null,
  uniqueId: async () => id || ((await getIosIdForVendorAsync()) ?? ''),
  deviceName: async () => name,
  ipAddress: getIpAddressAsync,
  batteryLevel: async () => {
    const level = await getBatteryLevelAsync();
    return level < 0 ? undefined : level;
  },
  totalMemory: async () => {
    if (Device.totalMemory === null) throw new Error('The system does not tell its memory');
    return Device.totalMemory;
  },
  isPackageInstalled: async (packageName) => {
    if (!appCheck) throw new Error('This build cannot look for other apps');
    return appCheck.isPackageInstalled(packageName);
  },
};
