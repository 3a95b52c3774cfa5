/** What the companies behind the methods have in common. One object serves one part of one payment. */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { type ErrorCode, PAYMENT, Service, VALIDATION } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { paymentStateOf } from '@/core/money/paymentState';
import { filledText, getField, getText, type PlainObject, textsIn } from '@/core/util/objects';
import {
  type ProviderConfig as BaseConfig,
  BaseProvider,
  type ProviderCapabilities,
  ProviderPurpose,
} from '@/location/providers/chain/baseProvider';
import {
  PaymentMethodType,
  requiresAuthorization,
  resolveAuthorizationType,
} from '@/settings/capabilities/paymentMethods';
import type {
  PaymentCredentials,
  PaymentFailure,
  PaymentLeg,
  PaymentResult,
  PaymentStatus,
  SetupRequest,
  SetupResult,
} from '../payment';
import type { PaymentPage, Return } from '../pendingPayments';

/** The method's settings, with the credentials that the app, the program and the card keep for the provider. */
export type ProviderConfig = PlainObject & BaseConfig;

/** The server has taken the order; what is left to do for its money. All parts of a payment share it. */
export interface RunningPayment {
  /** At the server. */
  readonly id: string;
  readonly isOrder: boolean;
  readonly status: string;
  readonly clientSecret?: string;
  /** Where the person pays. */
  readonly url?: string;
  /** Nothing is paid yet, but whoever shows the shop can close it. */
  announceOrder(leg: PaymentLeg): void;
  /** Tells the server that the person has paid: with the last part, when all are paid. */
  commit(leg: PaymentLeg): Promise<void>;
  /** `page` is where they pay: who has left it too early is led there again. */
  waitForReturn(leg: PaymentLeg, page?: PaymentPage): Promise<Return>;
}

/** Refuses what no company could take. A machine that trusts people holds nothing, and that is no mistake. */
export function requirePayable({ amount, currency, method, capture }: PaymentLeg): void {
  const refuse = (code: ErrorCode, details?: PlainObject): AppError =>
    new AppError({ code, source: Source.VALIDATION, details });
  const isTrust = capture === false && amount === 0;
  if (!isTrust && !(Number.isFinite(amount) && amount > 0)) throw refuse(Service.PAYMENT.AMOUNT_TOO_SMALL);
  if (currency === '') throw refuse(VALIDATION.VALIDATION_FORMAT, { field: 'currency' });
  if (!method) throw refuse(VALIDATION.VALIDATION_REQUIRED, { field: 'method' });
}

/** What is told of Apple's sheet. */
export interface SheetEvents {
  readonly paymentId?: string;
  /** False where the server still has to take the order. */
  readonly emitOnSuccess?: boolean;
  readonly onSuccess?: () => void;
  /** It stays open until the server has answered. */
  readonly holdOpen?: boolean;
}

const EMITTER = 'BasePaymentProvider';
const FEATURES = [
  [PaymentMethodType.CARD, 'card-payment'],
  [PaymentMethodType.APPLEPAY, 'apple-pay'],
  [PaymentMethodType.GOOGLEPAY, 'google-pay'],
] as const;

export abstract class BasePaymentProvider extends BaseProvider<ProviderConfig> {
  abstract getSupportedMethods(): readonly string[];
  /** Whether the person has to do something: one such part is the most that a payment can have. */
  abstract requiresInteraction(leg: PaymentLeg): boolean;
  /** What the server is told of the part. */
  abstract preparePayment(leg: PaymentLeg): PlainObject;
  /** Resolves when the part is paid. */
  protected abstract confirm(leg: PaymentLeg, payment: RunningPayment): Promise<PaymentStatus>;

  /** What the server needs before it can take the order. */
  async captureCredentials(_leg: PaymentLeg): Promise<PaymentCredentials> {
    return {};
  }

  async setupPaymentMethod(_request: SetupRequest): Promise<SetupResult> {
    const message = `Payment methods can't be set up at ${this.name}`;
    return { success: false, error: { code: PAYMENT.PAYMENT_METHOD_NOT_SUPPORTED, message } };
  }

  async confirmPayment(leg: PaymentLeg, payment: RunningPayment): Promise<PaymentResult> {
    const { id, status } = payment;
    try {
      if (status === 'processing') return this.resultOf(leg, id, 'processing');
      if (paymentStateOf(status) === 'accepted') {
        payment.announceOrder(leg);
        return this.resultOf(leg, id, 'completed');
      }
      return this.resultOf(leg, id, await this.confirm(leg, payment));
    } catch (cause) {
      const { code, message, details } = this.toAppError(cause);
      this.logger.warn('A payment was not confirmed', { code, method: leg.method, paymentId: id });
      return this.resultOf(leg, id, 'failed', { code, message: message || code, details });
    }
  }

  protected async withApplePaySheetEvents<Answer>(
    { paymentId = '', emitOnSuccess = true, onSuccess, holdOpen = false }: SheetEvents,
    action: () => Promise<Answer>,
  ): Promise<Answer> {
    const sheet = { method: PaymentMethodType.APPLEPAY, provider: this.name, paymentId, holdOpen };
    globalEventEmitter.emit(Events.PAYMENT_NATIVE_SHEET_STARTED, sheet, EMITTER);
    try {
      const answer = await action();
      onSuccess?.();
      if (emitOnSuccess) globalEventEmitter.emit(Events.PAYMENT_NATIVE_SHEET_CONFIRMED, sheet, EMITTER);
      return answer;
    } catch (cause) {
      globalEventEmitter.emit(Events.PAYMENT_NATIVE_SHEET_FAILED, sheet, EMITTER);
      throw cause;
    }
  }

  // --- what it can do

  getProviderType(): string {
    return ProviderPurpose.PAYMENT;
  }

  getEnvironment(): string {
    return this.setting('environment') ?? 'production';
  }

  async isAvailable(): Promise<boolean> {
    return true;
  }

  async getCapabilities(): Promise<ProviderCapabilities> {
    const supportedMethods = this.getSupportedMethods();
    const { name: provider, regions, networks: supportedNetworks } = this;
    const features = FEATURES.filter(([method]) => supportedMethods.includes(method)).map(([, feature]) => feature);
    const environment = this.getEnvironment();
    const metadata = { version: '1.0.0', supportedMethods, supportedNetworks, environment, provider };
    return { features: ['payment', ...features], regions, metadata };
  }

  supportsMethod(method: string): boolean {
    return this.getSupportedMethods().includes(method);
  }

  /** Everywhere, where the settings name no country. */
  supportsCountry(code: string): boolean {
    return this.regions.length === 0 || this.regions.includes(code.toUpperCase());
  }

  supportsNetwork(network: string): boolean {
    return this.networks.length === 0 || this.networks.includes(network.toLowerCase());
  }

  resolveAuthorizationType({ method, details }: PaymentLeg): string {
    return resolveAuthorizationType(method, details?.authorize ?? this.setting('authorize'));
  }

  requiresAuthorization(type: string): boolean {
    return requiresAuthorization(type);
  }

  validatePaymentRequest(leg: PaymentLeg): void {
    requirePayable(leg);
    if (this.supportsMethod(leg.method)) return;
    const details = { method: leg.method };
    throw new AppError({ code: PAYMENT.PAYMENT_METHOD_NOT_SUPPORTED, source: Source.VALIDATION, details });
  }

  private get regions(): readonly string[] {
    return this.listed('countries');
  }

  private get networks(): readonly string[] {
    return this.listed('supportedNetworks');
  }

  protected listed(name: string): readonly string[] {
    return textsIn(getField(this.config, name, 'list'));
  }

  protected toAppError(cause: unknown): AppError {
    return toAppError(cause, { defaultCode: PAYMENT.PAYMENT_PROCESSING_ERROR });
  }

  protected setting(name: string): string | undefined {
    return filledText(getText(this.config, name));
  }

  protected failure(message: string, code: string = PAYMENT.PAYMENT_PROCESSING_ERROR): AppError {
    return new AppError({ code, message, details: { provider: this.name } });
  }

  /** A person who closes the sheet has done nothing wrong. */
  protected cancelled = (): AppError => this.failure('Payment was canceled', Service.PAYMENT.PAYMENT_CANCELED);

  private resultOf(
    leg: PaymentLeg,
    transactionId: string,
    status: PaymentStatus,
    error?: PaymentFailure,
  ): PaymentResult {
    const { method, amount, currency, details } = leg;
    const authorized = leg.capture === false ? 'authorized' : 'captured';
    return {
      success: !error,
      status,
      transactionStatus: error ? 'failed' : authorized,
      transactionId,
      details: {
        provider: this.name,
        method,
        amount,
        currency,
        intent: details?.intent,
        staffId: details?.staffId,
      },
      error,
    };
  }
}
