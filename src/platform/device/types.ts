export interface DeviceFacts {
  readonly platform: 'android' | 'ios';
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
  totalMemory(): Promise<number>;
  /** Android only; false where the question cannot be asked. */
  isPackageInstalled(packageName: string): Promise<boolean>;
}
