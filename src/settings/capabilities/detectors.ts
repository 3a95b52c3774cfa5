/**
 * One detector a kind of capability: a few questions to the phone become a list of support
 * levels, empty where the phone has nothing of the kind.
 */

import { OS } from '@/core/device/deviceFacts';
import { logger } from '@/core/log/logger';
import { biometrics } from '@/platform/biometrics';
import { CLOSE_BY } from '@/platform/camera/lens';
import type { CameraSide } from '@/platform/camera/types';
import { deviceFacts } from '@/platform/device';
import { nfc } from '@/platform/nfc';
import { permissions } from '@/platform/permissions';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';
import { CAPABILITY_SUPPORT, type CapabilityType, type SupportLevels } from './vocabulary';

type Levels<Type extends CapabilityType> = ReadonlyArray<SupportLevels[Type]>;

export interface CapabilityDetector<Type extends CapabilityType> {
  detect(): Promise<Levels<Type>>;
}

const {
  FINGERPRINT,
  FACE_ID,
  NFC_BASIC,
  NFC_HCE,
  NFC_READER,
  CAMERA_CAPTURE,
  GPS,
  NETWORK_LOCATION,
  PRECISE_LOCATION,
  PERFORMANCE_HIGH,
  PERFORMANCE_MID,
  PERFORMANCE_LOW,
} = CAPABILITY_SUPPORT;

/** A passcode alone is no sensor. */
const SENSOR_ONLY = { allowDeviceCredentials: false };

export class BiometricCapabilityDetector implements CapabilityDetector<'biometrics'> {
  private readonly log = logger('BiometricCapabilityDetector');

  async detect(): Promise<Levels<'biometrics'>> {
    try {
      const { available, biometryType } = await biometrics.sensor(SENSOR_ONLY);
      if (!available) return [];
      return [biometryType?.toLowerCase().startsWith('face') ? FACE_ID : FINGERPRINT];
    } catch (error) {
      this.log.warn('Biometric detection failed', {}, error);
      return [];
    }
  }

  refresh(): Promise<Levels<'biometrics'>> {
    return this.detect();
  }

  async isAvailable(level: SupportLevels['biometrics']): Promise<boolean> {
    return (await this.detect()).includes(level);
  }

  async getBiometricInfo() {
    try {
      const { available, biometryType = null } = await biometrics.sensor(SENSOR_ONLY);
      return { available, biometryType, capabilities: await this.detect() };
    } catch (error) {
      this.log.warn('Biometric info retrieval failed', {}, error);
      return { available: false, biometryType: null, capabilities: [] };
    }
  }
}

export class LocationCapabilityDetector implements CapabilityDetector<'location'> {
  async detect(): Promise<Levels<'location'>> {
    return [GPS, NETWORK_LOCATION];
  }

  refresh(): Promise<Levels<'location'>> {
    return this.detect();
  }

  async hasCapability(level: SupportLevels['location']): Promise<boolean> {
    return (await this.detect()).includes(level);
  }

  async getLocationInfo() {
    const capabilities = await this.detect();
    return {
      hasGPS: capabilities.includes(GPS),
      hasPreciseLocation: capabilities.includes(PRECISE_LOCATION),
      hasNetworkLocation: capabilities.includes(NETWORK_LOCATION),
      isEnabled: true,
      hasPermission: await checkLocationPermission(),
      capabilities,
      platform: OS,
    };
  }
}

/** Switched off counts as absent: the app offers nothing that would fail at the first tag. */
export class NFCCapabilityDetector implements CapabilityDetector<'nfc'> {
  private readonly log = logger('NFCCapabilityDetector');

  async detect(): Promise<Levels<'nfc'>> {
    try {
      if (!(await nfc.isSupported())) return [];
    } catch (error) {
      this.log.error('NFC detection failed', error);
      return [];
    }
    try {
      return (await nfc.isEnabled()) ? [NFC_BASIC, NFC_HCE, NFC_READER] : [];
    } catch (error) {
      this.log.warn('Android NFC enabled check failed, assuming enabled', {}, error);
      return [NFC_BASIC];
    }
  }

  refresh(): Promise<Levels<'nfc'>> {
    return this.detect();
  }
}

export class CameraCapabilityDetector implements CapabilityDetector<'camera'> {
  /** No question to the person: a refused camera is still there. */
  async detect(): Promise<Levels<'camera'>> {
    return (await permissions.check('camera')) === 'unavailable' ? [] : [CAMERA_CAPTURE];
  }
}

/** Which of a phone's cameras takes photos: the one that the app's own camera view opens. */
export const getCameraCaptureDeviceFilter = (position: CameraSide = 'back') => ({ position, ...CLOSE_BY });

const GIB = 1024 ** 3;

export class PerformanceCapabilityDetector implements CapabilityDetector<'performance'> {
  private readonly log = logger('PerformanceCapabilityDetector');

  async detect(): Promise<Levels<'performance'>> {
    try {
      const memory = (await deviceFacts.totalMemory()) / GIB;
      const { pixelRatio } = deviceFacts;
      if (memory > 6 && pixelRatio > 3) return [PERFORMANCE_HIGH];
      return [memory > 4 && pixelRatio > 2 ? PERFORMANCE_MID : PERFORMANCE_LOW];
    } catch (error) {
      this.log.warn('Performance detection failed, defaulting to mid', {}, error);
      return [PERFORMANCE_MID];
    }
  }

  refresh(): Promise<Levels<'performance'>> {
    return this.detect();
  }
}
