/** Cards, the phone's wallet and some wallets of others, by way of the card processor. */
import { AppError } from '@/core/errors/appError';
import { PAYMENT, Service, VALIDATION } from '@/core/errors/codes';
import { getPrecision, requireCurrency, roundToCurrency, toPriceText } from '@/core/money/money';
import { Provider } from '@/core/providers/vocabulary';
import { getText, type PlainObject } from '@/core/util/objects';
import { stripe } from '@/platform/stripe';
import type { StripeMerchant, StripeSession, WalletSheet } from '@/platform/stripe/types';
import type { RemoteService } from '@/remote/service';
import { isNativePayMethod } from '@/settings/capabilities/paymentMethods';
import type { PaymentCredentials, PaymentLeg, PaymentStatus, SetupRequest, SetupResult } from '../payment';
import { BasePaymentProvider, type ProviderConfig, type RunningPayment, type SheetEvents } from '../providers/provider';
import { getReturnURL, isRedirectMethod } from '../redirects';
import { addCard } from './cardSetup';
import { fromStripe } from './failures';
import { cancelHold, noteHold } from './holds';

const WALLET_TYPES = { alipay: 'Alipay', grabpay: 'GrabPay' } as const;
const isWallet = (method: string): method is keyof typeof WALLET_TYPES => Object.hasOwn(WALLET_TYPES, method);
const METHODS = ['card', ...Object.keys(WALLET_TYPES), 'paynow', 'applepay', 'googlepay'];
/** By which the seller may have switched off the phone's own wallet. */
const SWITCHES: Readonly<Record<string, string>> = { applepay: 'enableApplePay', googlepay: 'enableGooglePay' };

/** What the processor calls a payment that needs nothing more of the person. */
const CONFIRMED = new Set(['succeeded', 'requirescapture', 'processing']);
const HELD = new Set(['requires_capture', 'succeeded']);

/** In the currency's smallest unit, as the processor counts. */
export function toMinorUnits(amount: number, currency?: string): number {
  const exact = roundToCurrency(amount, currency ?? '');
  return Math.round(exact * 10 ** (currency ? officialDecimals(currency) : 2));
}

/** As Apple's sheet wants it. */
export const toDecimalAmountString = toPriceText;

/** Those that nobody uses any more count, too. */
function officialDecimals(currency: string): number {
  const format = new Intl.NumberFormat('en', { style: 'currency', currency });
  return format.resolvedOptions().maximumFractionDigits ?? getPrecision(currency);
}

/** Shows a page over everything else until the signal comes, and resolves when it is closed. */
export type ShowPage = (url: string, signal: AbortSignal) => Promise<void>;

export class StripeProvider extends BasePaymentProvider {
  private readonly merchant: StripeMerchant;

  constructor(
    config: ProviderConfig,
    private readonly remoteService: Pick<RemoteService, 'call'>,
    private readonly showPage: ShowPage,
  ) {
    super(Provider.STRIPE, config);
    const publishableKey = this.setting('publishableKey');
    if (!publishableKey?.startsWith('pk_')) {
      throw new AppError({ code: PAYMENT.PAYMENT_PROVIDER_CONFIG_ERROR, details: { field: 'publishableKey' } });
    }
    const [stripeAccount, merchantIdentifier] = [this.setting('stripeAccount'), this.setting('merchantIdentifier')];
    this.merchant = { publishableKey, stripeAccount, merchantIdentifier };
  }

  getSupportedMethods(): readonly string[] {
    return METHODS.filter((method) => this.config[SWITCHES[method] ?? ''] !== false);
  }

  requiresInteraction({ method }: PaymentLeg): boolean {
    return METHODS.includes(method);
  }

  preparePayment({ method, amount, currency, credentials = {} }: PaymentLeg): PlainObject {
    const { intentId, paymentMethodId, customerId } = credentials;
    const isKnown = Boolean(intentId || paymentMethodId) && !isRedirectMethod(method);
    return {
      provider: this.name,
      method,
      amount,
      currency,
      ...(isKnown && { intent: { intentId, paymentMethodId, customerId } }),
      ...(isRedirectMethod(method) && { returnURL: getReturnURL(method) }),
    };
  }

  /** Where the money is only held, the server wants to know from whom before it takes the order. */
  override async captureCredentials(leg: PaymentLeg): Promise<PaymentCredentials> {
    const { method, capture, credentials = {} } = leg;
    const { paymentMethodId, customerId, intentId } = credentials;
    if (capture !== false) return {};
    if (method === 'card' && paymentMethodId && customerId && !intentId) return { intentId: await this.hold(leg) };
    if (!isNativePayMethod(method) || paymentMethodId) return {};
    const chosen = await this.inWallet(leg, {}, (session, sheet) => session.chooseInWallet(sheet));
    if (!chosen) throw this.failure('The wallet has named no card');
    return { paymentMethodId: chosen };
  }

  override setupPaymentMethod(request: SetupRequest): Promise<SetupResult> {
    const { merchant, remoteService } = this;
    return addCard(request, { merchant, remoteService, merchantName: this.merchantName });
  }

  protected override toAppError(cause: unknown): AppError {
    return super.toAppError(fromStripe(cause));
  }

  protected async confirm(leg: PaymentLeg, payment: RunningPayment): Promise<PaymentStatus> {
    const { method } = leg;
    if (!this.supportsMethod(method)) {
      throw this.failure(`Unsupported method: ${method}`, PAYMENT.PAYMENT_METHOD_NOT_SUPPORTED);
    }
    if (isRedirectMethod(method)) {
      if (!(await this.payElsewhere(leg, payment))) return 'processing';
    } else {
      await this.payHere(leg, payment);
      payment.announceOrder(leg);
    }
    if (leg.capture !== false) await payment.commit(leg);
    return 'completed';
  }

  private async payHere(leg: PaymentLeg, payment: RunningPayment): Promise<void> {
    const { clientSecret, status, id: paymentId } = payment;
    if (!clientSecret) throw this.failure('Missing client secret in intent response');
    if (isNativePayMethod(leg.method)) {
      const events = { paymentId, onSuccess: () => payment.announceOrder(leg) };
      return this.inWallet(leg, events, (session, sheet) => session.confirmInWallet(clientSecret, sheet));
    }
    if (status === 'requires_action') return this.proveAtBank(clientSecret);
    const { paymentMethodId } = leg.credentials ?? {};
    const end = await this.use((session) => session.confirm(clientSecret, 'Card', paymentMethodId));
    if (!CONFIRMED.has(end)) throw this.failure(`Not confirmed (status: ${end || 'unknown'})`);
  }

  private inWallet<Answer>(
    leg: PaymentLeg,
    events: SheetEvents,
    work: (session: StripeSession, sheet: WalletSheet) => Promise<Answer>,
  ): Promise<Answer> {
    const { method } = leg;
    if (!this.supportsMethod(method)) {
      throw this.failure(`${method} is switched off`, PAYMENT.PAYMENT_METHOD_NOT_SUPPORTED);
    }
    const show = () => this.use((session) => work(session, this.walletSheet(leg)));
    return method === 'applepay' ? this.withApplePaySheetEvents(events, show) : show();
  }

  private async proveAtBank(clientSecret: string): Promise<void> {
    const end = await this.use((session) => session.runNextAction(clientSecret), { is3DS: true });
    if (CONFIRMED.has(end)) return;
    const message = `3DS not completed (status: ${end || 'unknown'})`;
    throw this.failure(message, PAYMENT.PAYMENT_AUTHENTICATION_REQUIRED);
  }

  /** False when the person may still pay. */
  private async payElsewhere(leg: PaymentLeg, payment: RunningPayment): Promise<boolean> {
    const { method } = leg;
    const { clientSecret, url } = payment;
    if (!clientSecret) throw this.failure('No client secret in response');
    if (method === 'paynow' && !url) throw this.failure('PayNow payment requires redirect URL from backend');
    // Whichever speaks first: the link that brings the person back, or the processor, which waits for them, too.
    const show = (signal: AbortSignal) => this.showPage(url ?? '', signal);
    const back = payment.waitForReturn(leg, isWallet(method) ? undefined : show);
    payment.announceOrder(leg);
    if (isWallet(method)) return this.payInApp(clientSecret, method, back);
    // Who closes the page may have paid by then, or pays with the code that it showed.
    const page = new AbortController();
    const closed = show(page.signal).then(() => 'open' as const);
    try {
      return (await Promise.race([back, closed])) === 'paid';
    } finally {
      page.abort();
    }
  }

  private async payInApp(
    clientSecret: string,
    method: keyof typeof WALLET_TYPES,
    back: ReturnType<RunningPayment['waitForReturn']>,
  ): Promise<boolean> {
    const answered = this.use((session) => session.confirm(clientSecret, WALLET_TYPES[method])).then((end) => {
      if (end === 'succeeded') return 'paid' as const;
      if (end === 'canceled') throw this.cancelled();
      if (end === 'requirespaymentmethod')
        throw this.failure('Payment method was declined or failed', Service.PAYMENT.PAYMENT_FAILED);
      return back;
    });
    return (await Promise.race([answered, back])) === 'paid';
  }

  /** Holds the amount on a saved card, and asks the bank's question now: at the machine there is no time for it. */
  private async hold(leg: PaymentLeg): Promise<string> {
    const { masterId, placeId: storeId, amount, currency, credentials = {} } = leg;
    const { personId, paymentMethodId, customerId } = credentials;
    if (!masterId || !personId || !storeId) {
      throw new AppError({ code: VALIDATION.VALIDATION_REQUIRED, details: { stage: 'preflight' } });
    }
    const details = { method: 'card', provider: this.name, storeId, intent: { paymentMethodId, customerId } };
    const reply = await this.remoteService.call('Cards', 'payIntent', {
      masterId,
      personId,
      request: { amount, currency },
      details,
    });
    const [intentId, status, clientSecret] = ['intentId', 'status', 'clientSecret'].map((name) => getText(reply, name));
    if (!intentId) throw this.failure('No intent id in response');
    const hold = { intentId, masterId, personId, storeId };
    noteHold(hold);
    const giveBack = (reason: string): void => void cancelHold(this.remoteService, hold, reason);
    if (status === 'requires_action' && clientSecret) {
      await this.proveAtBank(clientSecret).catch((cause: unknown) => {
        giveBack(AppError.is(cause, Service.PAYMENT.PAYMENT_CANCELED) ? 'user_cancelled' : '3ds_failed');
        throw cause;
      });
    } else if (!HELD.has(status ?? '')) {
      giveBack('preflight_rejected');
      throw this.failure(`The amount can't be held (status: ${status})`);
    }
    return intentId;
  }

  private get merchantName(): string {
    return this.setting('merchantName') ?? this.setting('payee') ?? 'Orvik';
  }

  private walletSheet({ amount, currency, details }: PaymentLeg): WalletSheet {
    const code = details?.currency || currency || this.setting('currencyCode');
    const currencyCode = requireCurrency(code, 'StripeProvider.walletSheet');
    return {
      testEnv: this.getEnvironment().toUpperCase() !== 'PRODUCTION',
      merchantName: this.merchantName,
      merchantCountryCode: this.setting('countryCode') ?? 'SG',
      currencyCode,
      amount: toMinorUnits(amount, currencyCode),
      price: toDecimalAmountString(amount, currencyCode),
    };
  }

  private async use<Answer>(
    work: (session: StripeSession) => Promise<Answer>,
    details: { readonly is3DS?: boolean } = {},
  ): Promise<Answer> {
    try {
      return await stripe.use(this.merchant, work);
    } catch (cause) {
      throw fromStripe(cause, details);
    }
  }
}
