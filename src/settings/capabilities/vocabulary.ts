import { PerformanceType } from '@/core/device/performance';
import type { PaymentMethodType } from './paymentMethods';

/** What a phone can do, in the order of detection. */
export const CapabilityType = {
  BIOMETRICS: 'biometrics',
  PAYMENT: 'payment',
  NFC: 'nfc',
  CAMERA: 'camera',
  LOCATION: 'location',
  PERFORMANCE: 'performance',
} as const;
export type CapabilityType = (typeof CapabilityType)[keyof typeof CapabilityType];

export const CAPABILITY_SUPPORT = {
  FINGERPRINT: 'fingerprint',
  FACE_ID: 'face_id',
  NFC_BASIC: 'nfc_basic',
  NFC_HCE: 'nfc_hce',
  NFC_READER: 'nfc_reader',
  CAMERA_CAPTURE: 'camera_capture',
  GPS: 'gps',
  NETWORK_LOCATION: 'network_location',
  PRECISE_LOCATION: 'precise_location',
  PERFORMANCE_HIGH: PerformanceType.HIGH,
  PERFORMANCE_MID: PerformanceType.MID,
  PERFORMANCE_LOW: PerformanceType.LOW,
} as const;

type Level<Name extends keyof typeof CAPABILITY_SUPPORT> = (typeof CAPABILITY_SUPPORT)[Name];

export interface SupportLevels {
  biometrics: Level<'FINGERPRINT' | 'FACE_ID'>;
  payment: PaymentMethodType;
  nfc: Level<'NFC_BASIC' | 'NFC_HCE' | 'NFC_READER'>;
  camera: Level<'CAMERA_CAPTURE'>;
  location: Level<'GPS' | 'NETWORK_LOCATION' | 'PRECISE_LOCATION'>;
  performance: PerformanceType;
}

/** Exists only where the phone supports something of its kind: the list is never empty. */
export interface DeviceCapability<Type extends CapabilityType = CapabilityType> {
  name: Type;
  support: ReadonlyArray<SupportLevels[Type]>;
}

const guardOf =
  <Type extends CapabilityType>(type: Type) =>
  (capability: DeviceCapability): capability is DeviceCapability<Type> =>
    capability.name === type;

export const isBiometricCapability = guardOf(CapabilityType.BIOMETRICS);
export const isPaymentCapability = guardOf(CapabilityType.PAYMENT);
export const isNFCCapability = guardOf(CapabilityType.NFC);
export const isCameraCapability = guardOf(CapabilityType.CAMERA);
export const isLocationCapability = guardOf(CapabilityType.LOCATION);
export const isPerformanceCapability = guardOf(CapabilityType.PERFORMANCE);
