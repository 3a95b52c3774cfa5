/** Payment companies for which the app has no code: the server's templates say what they want to know. */

import { requireCurrency, toPriceText } from '@/core/money/money';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { isNativePayMethod, PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentCredentials, PaymentLeg, PaymentStatus } from '../payment';
import { findTemplate, isRedirectMethod } from '../redirects';
import { BasePaymentProvider, type RunningPayment } from './provider';
import { captureApplePayCredentials, captureGooglePayCredentials } from './walletSheets';

/** What the phone's wallet has given travels whether or not the template lists it. */
const CAPTURED = ['paymentMethod', 'paymentData', 'transactionIdentifier', 'cardInfo'] as const;
/** What a template can ask for. */
const FIELDS: readonly string[] = [
  ...['merchantIdentifier', 'amount', 'currency', 'returnURL', 'appScheme'],
  ...CAPTURED,
];

export class GenericPaymentProvider extends BasePaymentProvider {
  getSupportedMethods(): readonly string[] {
    return this.listed('supportedMethods');
  }

  requiresInteraction({ method }: PaymentLeg): boolean {
    return isRedirectMethod(method) || isNativePayMethod(method);
  }

  /** The wallet's sheet hands over what the company takes the money with. */
  override async captureCredentials(leg: PaymentLeg): Promise<PaymentCredentials> {
    const { method } = leg;
    if (!isNativePayMethod(method)) return {};
    const show = async (): Promise<PaymentCredentials> => {
      const isApple = method === PaymentMethodType.APPLEPAY;
      const given = await (isApple ? this.askApple(leg) : this.askGoogle(leg));
      if (!given) throw this.cancelled();
      return given;
    };
    if (method !== PaymentMethodType.APPLEPAY) return show();
    return this.withApplePaySheetEvents({ emitOnSuccess: false, holdOpen: true }, show);
  }

  private known(name: string, usual: readonly string[]): readonly string[] {
    const listed = this.listed(name);
    return listed.length > 0 ? listed : usual;
  }

  private askApple({ amount: totalPrice, currency, payee }: PaymentLeg) {
    const config = {
      merchantIdentifier: this.setting('merchantIdentifier') ?? '',
      supportedNetworks: this.known('supportedNetworks', ['visa', 'mastercard', 'amex']).map((name) =>
        name.toLowerCase(),
      ),
      currencyCode: this.setting('currencyCode') ?? currency,
      countryCode: this.setting('countryCode') ?? 'SG',
      payee,
      timeout: getField(this.config, 'timeout', 'number'),
    };
    return captureApplePayCredentials(config, { totalPrice, price: toPriceText(totalPrice, currency), currency });
  }

  private askGoogle({ amount: totalPrice, currency }: PaymentLeg) {
    const config = {
      gateway: this.setting('gateway') ?? this.setting('provider') ?? this.name,
      gatewayMerchantId: this.setting('gatewayMerchantId') ?? '',
      googlePayMerchantId: this.setting('googlePayMerchantId') ?? '',
      allowedAuthMethods: this.known('allowedAuthMethods', ['PAN_ONLY', 'CRYPTOGRAM_3DS']),
      supportedNetworks: this.known('supportedNetworks', ['VISA', 'MASTERCARD']),
      currencyCode: requireCurrency(this.setting('currencyCode') ?? currency, 'GenericPaymentProvider.googlePay'),
      countryCode: this.setting('countryCode') ?? 'SG',
      environment: this.setting('environment') ?? 'TEST',
    };
    return captureGooglePayCredentials(config, { totalPrice, price: toPriceText(totalPrice, currency), currency });
  }

  preparePayment({ method, amount, currency, capture, credentials = {} }: PaymentLeg): PlainObject {
    const template = findTemplate(this.config.intentTemplates, method, this.name);
    const merchantIdentifier = this.setting('merchantIdentifier');
    const { paymentData } = credentials;
    const isNested = Boolean(getField(template, 'paymentDataNesting', 'flag') && merchantIdentifier && paymentData);
    const captured = Object.fromEntries(CAPTURED.map((name) => [name, credentials[name]]));
    const known: PlainObject = {
      merchantIdentifier,
      amount,
      currency,
      returnURL: getText(template, 'returnURL'),
      appScheme: getText(template, 'appScheme'),
      ...captured,
      ...(isNested && { paymentData: { merchantIdentifier, ...(isObject(paymentData) && paymentData) } }),
    };
    const wanted = (getField(template, 'fields', 'list') ?? []).map(String);
    for (const name of wanted.filter((field) => !FIELDS.includes(field))) {
      this.logger.warn(`Unknown template field '${name}' for ${method}`);
    }
    const named = FIELDS.filter((name) => wanted.includes(name) || CAPTURED.some((one) => one === name));
    const intent = Object.fromEntries(named.filter((name) => known[name]).map((name) => [name, known[name]]));
    return {
      provider: this.name,
      method,
      amount,
      currency,
      ...(capture === false && { capture }),
      ...(Object.keys(intent).length > 0 && { intent }),
    };
  }

  protected async confirm(leg: PaymentLeg, payment: RunningPayment): Promise<PaymentStatus> {
    if (isRedirectMethod(leg.method)) {
      const isBack = await this.payElsewhere(leg, payment);
      if (!isBack) return 'processing';
    } else {
      payment.announceOrder(leg);
    }
    if (leg.capture !== false) await payment.commit(leg);
    return 'completed';
  }

  /** A wallet may also ask by itself: then there is a secret, and no page to open. */
  private async payElsewhere(leg: PaymentLeg, payment: RunningPayment): Promise<boolean> {
    const { method } = leg;
    const { url, clientSecret } = payment;
    if (!url && !clientSecret) throw this.failure(`${method} requires clientSecret or redirect URL from backend`);
    const open = async (page: string) => links.open(addressOf(page));
    const back = payment.waitForReturn(leg, url ? () => open(url) : undefined);
    if (url) {
      // Not with its cause, which may quote the address, and that holds what it takes to pay.
      const opened = open(url).catch(() => {
        throw this.failure(`Failed to redirect to ${method}`);
      });
      await Promise.race([opened, back]);
    }
    payment.announceOrder(leg);
    return (await back) === 'paid';
  }
}
