/**
 * The payment methods that this phone can offer: wallet apps that are installed, the system's own
 * wallet when it is ready, and what needs nothing of the phone.
 *
 * Worked out once a process, whoever asks: it takes a question to the system for every app and
 * starts the card processor's library.
 */
import { IS_IOS, OS } from '@/core/device/deviceFacts';
import { messageOf } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { getAppPaymentCredentials } from '@/data/secure/appCredentials';
import { nativePay } from '@/platform/nativePay';
import { checkAppInstalled } from './appDetection';
import type { CapabilityDetector } from './detectors';
import {
  getCapabilityPaymentApps,
  getPaymentAppByName,
  getProviderForMethod,
  isDirect,
  isPartial,
  isStoredValue,
  isSync,
  type PaymentApp,
  PaymentMethodType,
} from './paymentMethods';

/** Answers in place of the card processor's library. */
export interface NativePayService {
  canMakeNativePayPayments?(): Promise<boolean>;
  setOptions?(options: { androidPayMode: 'production' }): unknown;
}

/** Knows the installed apps by category, in place of a question for each. */
export interface AppDetectionService {
  getAppsByCategory(category: string): Promise<readonly string[]>;
}

const PLATFORM = OS;
const { ALIPAY, APPLEPAY, CARD, GOOGLEPAY, GRABPAY, LINEPAY, MANUAL, PAYNOW, VOUCHER } = PaymentMethodType;
/** Names by which an app detection service may know apps of the table. */
const APP_ALIASES: ReadonlyMap<string, PaymentMethodType> = new Map([
  ['grab', GRABPAY],
  ['line', LINEPAY],
  ['alipay-hk', ALIPAY],
]);

const log = logger('PaymentCapabilityDetector');

export class PaymentCapabilityDetector implements CapabilityDetector<'payment'> {
  /** The detection under way or done; a reset forgets it, whatever it still brings. */
  private static detection: Promise<readonly PaymentMethodType[]> | null = null;

  static readonly isDirect = isDirect;
  static readonly isPartial = isPartial;
  static readonly isSync = isSync;
  static readonly isStoredValue = isStoredValue;
  static readonly getProviderForMethod = getProviderForMethod;

  static resetCache(): void {
    PaymentCapabilityDetector.detection = null;
  }

  constructor(
    private readonly dependencies: { stripeService?: NativePayService },
    private readonly appDetectionService?: AppDetectionService,
  ) {}

  detect(): Promise<readonly PaymentMethodType[]> {
    PaymentCapabilityDetector.detection ??= this.performDetection();
    return PaymentCapabilityDetector.detection;
  }

  refresh(): Promise<readonly PaymentMethodType[]> {
    PaymentCapabilityDetector.resetCache();
    return this.detect();
  }

  /** Asked anew each time: a card can be added to the system's wallet meanwhile. */
  async checkNativePaySupport(): Promise<boolean> {
    const { stripeService } = this.dependencies;
    if (stripeService?.canMakeNativePayPayments) {
      try {
        const canPay = await stripeService.canMakeNativePayPayments();
        if (canPay) await stripeService.setOptions?.({ androidPayMode: 'production' });
        return canPay;
      } catch (cause) {
        log.warn('Native pay support detection failed', { error: messageOf(cause), platform: PLATFORM });
        return false;
      }
    }
    try {
      const { publishableKey } = await getAppPaymentCredentials('stripe');
      if (typeof publishableKey !== 'string' || !publishableKey) {
        throw new Error('Missing Stripe publishable key for native pay detection');
      }
      return await nativePay.isSupported({ publishableKey, testEnv: false, existingPaymentMethodRequired: false });
    } catch (cause) {
      log.warn('Stripe native pay detection failed, trying fallback', { error: messageOf(cause), platform: PLATFORM });
      return false;
    }
  }

  /** In table order, or in that of the app detection service. */
  async detectInstalledPaymentApps(): Promise<PaymentMethodType[]> {
    try {
      if (this.appDetectionService) {
        const names = await this.appDetectionService.getAppsByCategory('payment');
        const methods = names.flatMap((name) => this.mapAppNameToPaymentMethod(name) ?? []);
        return [...new Set(methods)].filter(this.isCompatibleAppCapability);
      }
      const apps = getCapabilityPaymentApps().filter(({ capability }) => this.isCompatibleAppCapability(capability));
      const installed = await Promise.all(apps.map((app) => this.checkAppInstalled(app)));
      const methods = apps.filter((_, index) => installed[index]).map(({ capability }) => capability);
      log.debug('Installed payment apps detected', { count: methods.length });
      return methods;
    } catch (error) {
      log.error('Installed payment apps detection failed', error);
      return [];
    }
  }

  mapAppNameToPaymentMethod(name: string): PaymentMethodType | null {
    const known = name.toLowerCase();
    return getPaymentAppByName(known)?.capability ?? APP_ALIASES.get(known) ?? null;
  }

  isCompatibleAppCapability(method: PaymentMethodType): boolean {
    return method !== (IS_IOS ? GOOGLEPAY : APPLEPAY);
  }

  checkAppInstalled({ uriScheme, packageName }: PaymentApp): Promise<boolean> {
    return checkAppInstalled(uriScheme, packageName);
  }

  private async performDetection(): Promise<PaymentMethodType[]> {
    try {
      const installed = await this.detectInstalledPaymentApps();
      const native = (await this.checkNativePaySupport()) ? [IS_IOS ? APPLEPAY : GOOGLEPAY] : [];
      const methods = [...native, ...installed, CARD, MANUAL, VOUCHER, PAYNOW];
      log.debug('Payment methods detected', {
        totalMethods: methods.length,
        hasApplePay: methods.includes(APPLEPAY),
        hasGooglePay: methods.includes(GOOGLEPAY),
        platform: PLATFORM,
      });
      return methods;
    } catch (error) {
      log.warn('Payment method detection failed', {}, error);
      return [CARD, MANUAL, VOUCHER];
    }
  }
}
