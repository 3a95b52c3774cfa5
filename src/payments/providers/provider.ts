/** What the companies behind the methods have in common. One object serves one part of one payment. */
import { AppError, toAppError } from '@/core/errors/appError';
import { PAYMENT, Service } from '@/core/errors/codes';
import { type Logger, logger } from '@/core/log/logger';
import { paymentStateOf } from '@/core/money/paymentState';
import { filledText, getText, type PlainObject } from '@/core/util/objects';
import type { PaymentPage, Return } from '../pendingPayments';
import type {
  PaymentCredentials,
  PaymentFailure,
  PaymentLeg,
  PaymentResult,
  PaymentStatus,
  SetupRequest,
  SetupResult,
} from '../run';

/** The method's settings, with the credentials that the app, the program and the card keep for the provider. */
export type ProviderConfig = PlainObject;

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

export abstract class BasePaymentProvider {
  protected readonly log: Logger;

  constructor(
    readonly name: string,
    protected readonly config: ProviderConfig,
  ) {
    this.log = logger(`PaymentProvider:${name}`);
  }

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
      this.log.warn('A payment was not confirmed', { code, method: leg.method, paymentId: id });
      return this.resultOf(leg, id, 'failed', { code, message: message || code, details });
    }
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
