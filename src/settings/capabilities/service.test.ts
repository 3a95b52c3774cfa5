import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import { PaymentCapabilityDetector } from './payment';
import { createDeviceCapabilityService, type DeviceCapabilityService } from './service';
import {
  createFullDeviceCapabilityService,
  createMinimalDeviceCapabilityService,
  registerDeviceCapabilityService,
} from './serviceFactory';

const PACKAGES: Record<string, string> = {
  'alipay-hk': 'hk.alipay.wallet',
  grab: 'com.grabtaxi.passenger',
  gpay: 'com.google.android.apps.nbu.paisa.user',
};

let events: string[];
let service: DeviceCapabilityService;
let appQuestions: number;

function install(...apps: string[]): void {
  standIns.setDevice({
    isPackageInstalled: async (name) => {
      appQuestions += 1;
      return apps.some((app) => PACKAGES[app] === name);
    },
  });
}

async function giveKey(publishableKey: string): Promise<void> {
  const credentials = { stripe: { publishableKey } };
  await SecureStorageService.storeCredentials(SecurityDomain.APP, 'payments', credentials);
}

beforeEach(async () => {
  appQuestions = 0;
  events = [];
  const bus = new OrvikEventEmitter();
  for (const event of [
    Events.CAPABILITY_CACHE_CLEARED,
    Events.CAPABILITY_DETECTION_ERROR,
    Events.DEVICE_CAPABILITIES_DETECTED,
    Events.PAYMENT_CAPABILITY_DETECTED,
  ]) {
    bus.on(event, () => events.push(event));
  }
  service = createDeviceCapabilityService(bus);
  PaymentCapabilityDetector.resetCache();
  await giveKey('pk_test');
});
afterEach(() => {
  standIns.reset();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

describe('payment methods', () => {
  const methods = async () => (await service.getCapabilityByType('payment'))?.support;

  it('begin with the system wallet and the installed apps', async () => {
    install('grab', 'alipay-hk');
    standIns.setNativePay(true);
    const expected = ['googlepay', 'alipay', 'grabpay', 'card', 'manual', 'voucher', 'paynow'];
    expect(await methods()).toEqual(expected);
    expect(await service.getDeviceCapabilities()).toEqual({
      platform: 'android',
      hasNativePaySupport: true,
      hasCardSupport: false,
      hasStoredValueSupport: false,
      installedApps: ['alipay', 'grabpay'],
      supportedMethods: ['googlepay', 'alipay', 'grabpay', 'storedvalue', 'manual', 'voucher'],
    });
    expect(events).toEqual([Events.PAYMENT_CAPABILITY_DETECTED]);
  });

  it('leave the system wallet out without a key for the card processor', async () => {
    await giveKey('');
    standIns.setNativePay(true);
    expect(await methods()).toEqual(['card', 'manual', 'voucher', 'paynow']);
  });

  it('are detected once for all services, until the mode ends', async () => {
    install();
    const other = createDeviceCapabilityService(new OrvikEventEmitter());
    await Promise.all([service.getCapabilityByType('payment'), other.getCapabilityByType('payment')]);
    const asked = appQuestions;
    await service.refreshCapability('payment');
    expect(appQuestions).toBe(asked);
    PaymentCapabilityDetector.resetCache();
    await service.refreshCapability('payment');
    expect(appQuestions).toBe(2 * asked);
  });

  it('come from a list of installed apps where there is one', async () => {
    const detector = new PaymentCapabilityDetector({}, { getAppsByCategory: async () => ['Grab', 'line', 'Unknown'] });
    expect(await detector.detectInstalledPaymentApps()).toEqual(['grabpay', 'linepay']);
  });

  it.each([
    { isIOS: false, native: false, card: false, apps: [], expected: ['storedvalue', 'manual', 'voucher'] },
    { isIOS: true, native: true, card: false, apps: [], expected: ['applepay', 'storedvalue', 'manual', 'voucher'] },
    {
      isIOS: false,
      native: false,
      card: true,
      apps: ['tng', 'alipay'],
      expected: ['tng', 'alipay', 'card', 'storedvalue', 'manual', 'voucher'],
    },
  ])('are offered as $expected', ({ isIOS, native, card, apps, expected }) => {
    expect(service.determineSupportedMethods({ isIOS }, native, card, apps)).toEqual(expected);
  });
});

describe('detection', () => {
  it('leaves out what is absent, and reports what fails', async () => {
    standIns.setNfc({ isSupported: false });
    jest.spyOn(permissions, 'check').mockRejectedValue(new Error('camera service died'));
    const { capabilities, errors, hasErrors } = await service.getAllCapabilities();
    expect(capabilities.map(({ name }) => name)).toEqual(['biometrics', 'payment', 'location', 'performance']);
    expect(errors).toEqual([{ capabilityType: 'camera', error: 'camera service died', source: 'system' }]);
    expect(hasErrors).toBe(true);
    expect(events).toEqual([Events.CAPABILITY_DETECTION_ERROR, Events.DEVICE_CAPABILITIES_DETECTED]);
  });

  it('remembers hardware for good and the rest for thirty seconds', async () => {
    jest.useFakeTimers({ now: 0 });
    await service.getAllCapabilities();
    standIns.setNfc({ isEnabled: false });
    standIns.setPermission('camera', 'unavailable');
    jest.setSystemTime(30_000);
    expect(await service.getCapabilityByType('camera')).not.toBeNull();
    jest.setSystemTime(30_001);
    expect(await service.getCapabilityByType('camera')).toBeNull();
    expect(await service.getCapabilityByType('nfc')).not.toBeNull();
    expect(await service.refreshCapability('nfc')).toBeNull();
  });

  it('announces only caches that a caller cleared', async () => {
    await service.refreshAllCapabilities();
    expect(events).toEqual([Events.DEVICE_CAPABILITIES_DETECTED]);
    service.clearCache();
    service.clearMutableCache();
    expect(events.slice(1)).toEqual([Events.CAPABILITY_CACHE_CLEARED, Events.CAPABILITY_CACHE_CLEARED]);
    expect(service.getCacheStats()).toMatchObject({ totalEntries: 0, lastUpdated: 0 });
  });

  it('refuses a kind that does not exist', async () => {
    const type = 'teleport' as 'nfc';
    await expect(service.getCapabilityByType(type)).rejects.toThrow('Unknown capability type: teleport');
  });
});

it('is built with detectors of others, which a factory keeps', async () => {
  const bus = new OrvikEventEmitter();
  const dependencies = { cardService: { supported: () => true } };
  const { deviceCapabilityServiceFactory: factory, ...registered } = registerDeviceCapabilityService(bus, dependencies);
  const services = [
    createMinimalDeviceCapabilityService(bus),
    createFullDeviceCapabilityService(bus, dependencies),
    registered.deviceCapabilityService,
    factory.createDeviceCapabilityService(),
    factory.createDeviceCapabilityService(bus, { cardService: { supported: () => false } }),
  ];
  const answers = await Promise.all(services.map((built) => built.checkCardSupport()));
  expect(answers).toEqual([false, true, true, true, false]);
});
