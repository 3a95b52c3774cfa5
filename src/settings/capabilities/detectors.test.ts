import { biometrics } from '@/platform/biometrics';
import { links } from '@/platform/links';
import { nfc } from '@/platform/nfc';
import { standIns } from '@/platform/standIns';
import { checkAppInstalled } from './appDetection';
import {
  BiometricCapabilityDetector,
  LocationCapabilityDetector,
  NFCCapabilityDetector,
  PerformanceCapabilityDetector,
} from './detectors';

afterEach(() => {
  standIns.reset();
  jest.restoreAllMocks();
});

const fail = () => Promise.reject(new Error('no answer'));
const GIB = 1024 ** 3;

it.each([
  { gib: 8, pixelRatio: 3, level: 'mid' },
  { gib: 6, pixelRatio: 3.5, level: 'mid' },
  { gib: 12, pixelRatio: 2, level: 'low' },
  { gib: 4.5, pixelRatio: 2.75, level: 'mid' },
  { gib: 6.1, pixelRatio: 3.1, level: 'high' },
])('rates $gib GiB at ratio $pixelRatio as $level', async ({ gib, pixelRatio, level }) => {
  standIns.setDevice({ totalMemory: async () => gib * GIB, pixelRatio });
  expect(await new PerformanceCapabilityDetector().detect()).toEqual([level]);
});

it('takes a phone that does not tell its memory for an average one', async () => {
  standIns.setDevice({ totalMemory: fail });
  expect(await new PerformanceCapabilityDetector().detect()).toEqual(['mid']);
});

it.each([
  { sensor: { available: true, biometryType: 'Biometrics' }, levels: ['fingerprint'] },
  { sensor: { available: true, biometryType: 'FaceID' }, levels: ['face_id'] },
  { sensor: { available: true }, levels: ['fingerprint'] },
  { sensor: { available: false }, levels: [] },
])('reads the sensor $sensor as $levels', async ({ sensor, levels }) => {
  standIns.setBiometricSensor(sensor);
  const detector = new BiometricCapabilityDetector();
  expect(await detector.detect()).toEqual(levels);
  expect(await detector.getBiometricInfo()).toMatchObject({ available: sensor.available, capabilities: levels });
});

it('counts a sensor that fails as none', async () => {
  jest.spyOn(biometrics, 'sensor').mockImplementation(fail);
  expect(await new BiometricCapabilityDetector().detect()).toEqual([]);
});

it('counts NFC that is switched off as absent, and one that does not say as basic', async () => {
  const detector = new NFCCapabilityDetector();
  expect(await detector.detect()).toEqual(['nfc_basic', 'nfc_hce', 'nfc_reader']);
  standIns.setNfc({ isEnabled: false });
  expect(await detector.detect()).toEqual([]);
  jest.spyOn(nfc, 'isEnabled').mockImplementation(fail);
  expect(await detector.detect()).toEqual(['nfc_basic']);
  standIns.setNfc({ isSupported: false });
  expect(await detector.detect()).toEqual([]);
});

it.each([
  { precise: 'limited', coarse: 'denied', hasPermission: true },
  { precise: 'blocked', coarse: 'granted', hasPermission: true },
  { precise: 'denied', coarse: 'limited', hasPermission: false },
] as const)(
  'may read the position: $hasPermission with $precise/$coarse',
  async ({ precise, coarse, hasPermission }) => {
    standIns.setPermission('locationWhenInUse', precise);
    standIns.setPermission('locationCoarse', coarse);
    const info = await new LocationCapabilityDetector().getLocationInfo();
    expect(info).toMatchObject({ hasPermission, isEnabled: true, hasPreciseLocation: false });
  },
);

describe('an app', () => {
  const isInstalled = () => checkAppInstalled('grab://', 'com.grabtaxi.passenger');

  it('is looked up by its package alone where the build can do that', async () => {
    standIns.installScheme('grab:');
    const asked = jest.spyOn(links, 'canOpen');
    expect(await isInstalled()).toBe(false);
    standIns.setDevice({ isPackageInstalled: async (name) => name === 'com.grabtaxi.passenger' });
    expect(await isInstalled()).toBe(true);
    expect(asked).not.toHaveBeenCalled();
  });

  it('is looked up by its links elsewhere, and after a failure', async () => {
    standIns.installScheme('grab:');
    standIns.setDevice({ canCheckPackages: false });
    expect(await isInstalled()).toBe(true);
    standIns.setDevice({ canCheckPackages: true, isPackageInstalled: fail });
    expect(await isInstalled()).toBe(true);
    jest.spyOn(links, 'canOpen').mockImplementation(fail);
    expect(await isInstalled()).toBe(false);
  });
});
