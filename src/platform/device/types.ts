export interface DeviceFacts {
  readonly platform: 'android' | 'ios';
  /** The unique id and the name as far as they are known at once; else empty: ask `uniqueId` and `deviceName`. */
  readonly id: string;
  readonly name: string;
  readonly osName: string;
  readonly osVersion: string;
  readonly brand: string;
  readonly model: string;
  readonly manufacturer: string;
  readonly isEmulator: boolean;
  readonly isTablet: boolean;
  readonly hasNotch: boolean;
  readonly hasDynamicIsland: boolean;
  readonly hasGoogleServices: boolean;
  readonly packageId: string;
  readonly appVersion: string;
  readonly buildNumber: string;
  readonly pixelRatio: number;
  readonly screen: { width: number; height: number };
  uniqueId(): Promise<string>;
  deviceName(): Promise<string>;
  ipAddress(): Promise<string>;
  /** From 0 to 1; undefined when the phone doesn't know. */
  batteryLevel(): Promise<number | undefined>;
  /** Bytes. */
  totalMemory(): Promise<number>;
  /** False in builds that cannot look for other apps; `isPackageInstalled` then fails. */
  readonly canCheckPackages: boolean;
  isPackageInstalled(packageName: string): Promise<boolean>;
}
