/** What a payment still waits for: a bank, a wallet, a page. The played processor on the phone does its part. */
import { generateId } from '@/core/util/ids';
import { getText, type PlainObject } from '@/core/util/objects';
import { WORLD_ORIGIN } from '../../http/origin';
import { money } from '../../world/messages';
import { methodName } from '../../world/receipts';

/** These ask the person in another app or on another page, and are committed afterwards. */
const REDIRECTING = new Set(['alipay', 'grabpay', 'linepay', 'tng', 'paynow']);

/** A saved card whose bank wants to hear from its holder each time. */
const WALLETS = new Set(['applepay', 'googlepay']);
const ASKING_CARD = 'pm_asks';

export interface OpenIntent extends PlainObject {
  status: string;
  clientSecret: string;
}

/** Nothing when the money is there at once. */
export function openIntent(payments: readonly PlainObject[], id: string, shop = 'A shop'): OpenIntent | undefined {
  const payment = payments.find(({ method, provider }) => provider === 'stripe' || REDIRECTING.has(String(method)));
  if (!payment) return undefined;
  const { method, provider, amount } = payment;
  // Held before, and only taken now.
  if (getText(payment, 'intent.intentId')) return undefined;
  // The wallet has named the card already, and its holder has agreed there.
  if (WALLETS.has(String(method)) && getText(payment, 'intent.paymentMethodId')) return undefined;
  const clientSecret = `pi_${id}_secret_${generateId().replaceAll('-', '')}`;
  if (provider !== 'stripe' || method === 'paynow') {
    const asked = new URLSearchParams({
      method: String(method),
      provider: String(provider),
      payment: id,
      shop,
      sum: money(amount),
      way: methodName(String(method)),
    });
    const webUrl = `${WORLD_ORIGIN}/sites/bank/pay?${asked}&client_secret=${clientSecret}`;
    return { status: 'requires_action', clientSecret, action: { webUrl } };
  }
  if (getText(payment, 'intent.paymentMethodId') === ASKING_CARD) return { status: 'requires_action', clientSecret };
  return { status: method === 'card' ? 'requires_confirmation' : 'requires_payment_method', clientSecret };
}
