/** What this phone can do, and which ways to pay follow from it. */
import { Platform } from '@/core/device/deviceFacts';
import { messageOf } from '@/core/errors/caught';
import { type EventBus, EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { checkAppInstalled } from './appDetection';
import { TwoTierCapabilityCache } from './cache';
import {
  BiometricCapabilityDetector,
  CameraCapabilityDetector,
  type CapabilityDetector,
  LocationCapabilityDetector,
  NFCCapabilityDetector,
  PerformanceCapabilityDetector,
} from './detectors';
import { type AppDetectionService, type NativePayService, PaymentCapabilityDetector } from './payment';
import { PaymentMethodType } from './paymentMethods';
import { CapabilityType, type DeviceCapability, type SupportLevels } from './vocabulary';

interface PlatformInfo {
  isIOS: boolean;
  isAndroid: boolean;
  hasGoogleService: boolean;
}

interface SupportCheck {
  supported(): Promise<boolean> | boolean;
}

export interface DeviceCapabilityDependencies {
  stripeService?: NativePayService;
  cardService?: SupportCheck;
  storedValueService?: SupportCheck;
  platformService?: { getPlatformInfo(): PlatformInfo };
}

interface CapabilityDetectionError {
  capabilityType: CapabilityType;
  error: string;
  source: EventSource;
}

interface CapabilityDetectionResult {
  capabilities: DeviceCapability[];
  errors: CapabilityDetectionError[];
  hasErrors: boolean;
}

interface PaymentCapabilitySummary {
  platform: Platform;
  hasNativePaySupport: boolean;
  hasCardSupport: boolean;
  hasStoredValueSupport: boolean;
  installedApps: WalletApp[];
  /** As they are offered, best first. */
  supportedMethods: PaymentMethodType[];
}

const { ALIPAY, APPLEPAY, CARD, GOOGLEPAY, GRABPAY, LINEPAY, MANUAL, STOREDVALUE, TNG, VOUCHER } = PaymentMethodType;

const WALLET_APPS = [ALIPAY, GRABPAY, LINEPAY, TNG] as const;
type WalletApp = (typeof WALLET_APPS)[number];
const isWalletApp = (method: string): method is WalletApp => WALLET_APPS.some((app) => app === method);

const DEFAULT_PLATFORM: PlatformInfo = { isIOS: false, isAndroid: true, hasGoogleService: false };

const SERVICE_NAME = 'DeviceCapabilityService';
const log = logger(SERVICE_NAME);

export class DeviceCapabilityService {
  private readonly cache = new TwoTierCapabilityCache();
  private readonly payment: PaymentCapabilityDetector;
  private readonly detectors: { readonly [Type in CapabilityType]: CapabilityDetector<Type> };

  constructor(
    private readonly eventEmitter: EventBus,
    private readonly dependencies: DeviceCapabilityDependencies = {},
    appDetectionService?: AppDetectionService,
  ) {
    this.payment = new PaymentCapabilityDetector(dependencies, appDetectionService);
    this.detectors = {
      biometrics: new BiometricCapabilityDetector(),
      payment: this.payment,
      nfc: new NFCCapabilityDetector(),
      camera: new CameraCapabilityDetector(),
      location: new LocationCapabilityDetector(),
      performance: new PerformanceCapabilityDetector(),
    };
  }

  readonly isDirect = PaymentCapabilityDetector.isDirect;
  readonly isPartial = PaymentCapabilityDetector.isPartial;
  readonly isSync = PaymentCapabilityDetector.isSync;
  readonly isStoredValue = PaymentCapabilityDetector.isStoredValue;
  readonly getProviderForMethod = PaymentCapabilityDetector.getProviderForMethod;

  /** One kind after the other; a failing one is reported and left out. */
  async getAllCapabilities(): Promise<CapabilityDetectionResult> {
    const capabilities: DeviceCapability[] = [];
    const errors: CapabilityDetectionError[] = [];
    for (const capabilityType of Object.values(CapabilityType)) {
      try {
        const capability = await this.getCapabilityByType(capabilityType);
        if (capability) capabilities.push(capability);
      } catch (cause) {
        const error = messageOf(cause);
        const failure = { capabilityType, error, source: EventSource.SYSTEM };
        errors.push(failure);
        this.eventEmitter.emit(Events.CAPABILITY_DETECTION_ERROR, failure);
      }
    }
    const result = { capabilities, errors, hasErrors: errors.length > 0 };
    this.eventEmitter.emit(Events.DEVICE_CAPABILITIES_DETECTED, { result }, SERVICE_NAME);
    return result;
  }

  async getCapabilityByType<Type extends CapabilityType>(type: Type): Promise<DeviceCapability<Type> | null> {
    const cached = this.cache.get(type);
    if (cached) return this.createTypedCapability(type, cached);
    // The kind may be a text that a caller was sent.
    if (!Object.hasOwn(this.detectors, type)) throw new Error(`Unknown capability type: ${type}`);
    const support = await this.detectors[type].detect();
    this.cache.set(type, support);
    return this.createTypedCapability(type, support);
  }

  refreshCapability<Type extends CapabilityType>(type: Type): Promise<DeviceCapability<Type> | null> {
    this.cache.invalidate(type);
    return this.getCapabilityByType(type);
  }

  refreshAllCapabilities(): Promise<CapabilityDetectionResult> {
    this.cache.clear();
    return this.getAllCapabilities();
  }

  createTypedCapability<Type extends CapabilityType>(
    name: Type,
    support: ReadonlyArray<SupportLevels[Type]>,
  ): DeviceCapability<Type> | null {
    return support.length > 0 ? { name, support } : null;
  }

  clearCache(): void {
    this.cache.clear();
    this.eventEmitter.emit(Events.CAPABILITY_CACHE_CLEARED, { operation: 'clear' });
  }

  clearMutableCache(): void {
    this.cache.clearMutableCache();
    this.eventEmitter.emit(Events.CAPABILITY_CACHE_CLEARED, { operation: 'clearMutable' });
  }

  getCacheStats() {
    return this.cache.getStats();
  }

  async getDeviceCapabilities(): Promise<PaymentCapabilitySummary> {
    try {
      const platform = this.getPlatformInfo();
      const [hasNativePaySupport, hasCardSupport, hasStoredValueSupport, installedApps] = await Promise.all([
        this.checkNativePaySupport(),
        this.checkCardSupport(),
        this.checkStoredValueSupport(),
        this.checkInstalledApps(),
      ]);
      const capabilities: PaymentCapabilitySummary = {
        platform: platform.isIOS ? Platform.IOS : Platform.ANDROID,
        hasNativePaySupport,
        hasCardSupport,
        hasStoredValueSupport,
        installedApps,
        supportedMethods: this.determineSupportedMethods(platform, hasNativePaySupport, hasCardSupport, installedApps),
      };
      this.eventEmitter.emit(Events.PAYMENT_CAPABILITY_DETECTED, { capabilities });
      return capabilities;
    } catch (error) {
      log.error('Device capability detection error:', error);
      return {
        platform: Platform.IOS,
        hasNativePaySupport: false,
        hasCardSupport: false,
        hasStoredValueSupport: false,
        installedApps: [],
        supportedMethods: [MANUAL, VOUCHER],
      };
    }
  }

  checkNativePaySupport(): Promise<boolean> {
    return checked('Native pay support detection error:', false, () => this.payment.checkNativePaySupport());
  }

  checkCardSupport(): Promise<boolean> {
    const { cardService } = this.dependencies;
    return checked('Card support detection error:', false, () => cardService?.supported() ?? false);
  }

  checkStoredValueSupport(): Promise<boolean> {
    const { storedValueService } = this.dependencies;
    return checked('Stored value support detection error:', false, async () =>
      storedValueService ? storedValueService.supported() : (await this.payment.detect()).includes(STOREDVALUE),
    );
  }

  checkInstalledApps(): Promise<WalletApp[]> {
    return checked('Installed apps detection error:', [], async () =>
      (await this.payment.detect()).filter(isWalletApp),
    );
  }

  isAppInstalled(uriScheme: string): Promise<boolean> {
    return checkAppInstalled(uriScheme);
  }

  getPlatformInfo(): PlatformInfo {
    return this.dependencies.platformService?.getPlatformInfo() ?? DEFAULT_PLATFORM;
  }

  determineSupportedMethods(
    { isIOS }: Pick<PlatformInfo, 'isIOS'>,
    hasNativePay: boolean,
    hasCard: boolean,
    installedApps: readonly string[],
  ): PaymentMethodType[] {
    const native = isIOS ? APPLEPAY : GOOGLEPAY;
    return [
      ...(hasNativePay ? [native] : []),
      ...installedApps.filter(isWalletApp),
      ...(hasCard ? [CARD] : []),
      STOREDVALUE,
      MANUAL,
      VOUCHER,
    ];
  }
}

async function checked<T>(failureMessage: string, fallback: T, check: () => Promise<T> | T): Promise<T> {
  try {
    return await check();
  } catch (error) {
    log.error(failureMessage, error);
    return fallback;
  }
}

export const createDeviceCapabilityService = (
  eventEmitter: EventBus,
  dependencies?: DeviceCapabilityDependencies,
  appDetectionService?: AppDetectionService,
): DeviceCapabilityService => new DeviceCapabilityService(eventEmitter, dependencies, appDetectionService);

/** For code that runs outside both modes. */
export const deviceCapabilityService = createDeviceCapabilityService(globalEventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    deviceCapabilityService: DeviceCapabilityService;
  }
  interface ReceptionServices {
    deviceCapabilityService: DeviceCapabilityService;
  }
}
