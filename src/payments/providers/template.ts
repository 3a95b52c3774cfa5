/** Payment companies for which the app has no code: the server's templates say what they want to know. */
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { links } from '@/platform/links';
import { findTemplate, isRedirectMethod } from '../redirects';
import type { PaymentLeg, PaymentStatus } from '../run';
import { BasePaymentProvider, type RunningPayment } from './provider';

/** What a template can ask for. */
const FIELDS = ['merchantIdentifier', 'amount', 'currency', 'returnURL', 'appScheme'];

export class GenericPaymentProvider extends BasePaymentProvider {
  requiresInteraction({ method }: PaymentLeg): boolean {
    return isRedirectMethod(method);
  }

  preparePayment({ method, amount, currency, capture }: PaymentLeg): PlainObject {
    const template = findTemplate(this.config.intentTemplates, method, this.name);
    const known: PlainObject = {
      merchantIdentifier: this.setting('merchantIdentifier'),
      amount,
      currency,
      returnURL: getText(template, 'returnURL'),
      appScheme: getText(template, 'appScheme'),
    };
    const wanted = (getField(template, 'fields', 'list') ?? []).map(String);
    for (const name of wanted.filter((field) => !FIELDS.includes(field))) {
      this.log.warn(`Unknown template field '${name}' for ${method}`);
    }
    const intent = Object.fromEntries(
      wanted.filter((name) => FIELDS.includes(name) && known[name]).map((name) => [name, known[name]]),
    );
    return {
      provider: this.name,
      method,
      amount,
      currency,
      ...(capture === false && { capture }),
      ...(wanted.length > 0 && { intent }),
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
    const back = payment.waitForReturn(leg, url ? () => links.open(url) : undefined);
    if (url) {
      // Not with its cause, which may quote the address, and that holds what it takes to pay.
      const opened = links.open(url).catch(() => {
        throw this.failure(`Failed to redirect to ${method}`);
      });
      await Promise.race([opened, back]);
    }
    payment.announceOrder(leg);
    return (await back) === 'paid';
  }
}
