/** One sale, from the ways to pay to what follows the payment. */

import type { CheckoutPayload } from '@/commerce/orders';
import { getPartyServices, hasPartyServices } from '@/core/services';
import type { PaymentLine, PaymentOutcome, PaymentRequest } from '@/payments/request';
import type { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { SaleRefusal, SaleRefused } from './refusals';

export interface Sale {
  readonly checkoutPayload: CheckoutPayload;
  readonly items: readonly PaymentLine[];
  readonly allowedMethodTypes?: readonly PaymentMethodType[];
  readonly brandName: string;
  /** Merchants whose staff may take the money by hand. */
  readonly merchantIds?: readonly string[];
}

type Paid = (result: unknown) => void;

/** The sheet tells of a success at once, unless it was closed meanwhile: then only its answer does. */
function once(onPaid: Paid): Paid {
  let isPaid = false;
  return (result) => {
    if (isPaid) return;
    isPaid = true;
    onPaid(result);
  };
}

/**
 * Lets the person pay and calls `onPaid` exactly once if the money has gone. Whoever sells keeps its button
 * locked until this settles: until then the payment may still succeed.
 */
export async function sell(sale: Sale, onPaid: Paid): Promise<PaymentOutcome['status']> {
  const { checkoutPayload: payload, items, allowedMethodTypes, brandName, merchantIds } = sale;
  const { masterId, personId, currency, totalPrice } = payload.order;
  const { cardId } = payload.options;
  const services = getPartyServices();
  const { cardPayments } = services;
  const query = { cardId, masterId, personId, currency, allowedMethodTypes };
  const availableMethods = await cardPayments.getAvailableMethods(query);
  if (availableMethods.length === 0) throw new SaleRefused(SaleRefusal.NO_METHODS);

  const finish = once((result) => {
    // The next person has nothing to do with it; the buyer gets the card with the next synchronisation.
    if (hasPartyServices() && getPartyServices() === services) onPaid(result);
  });
  const request: PaymentRequest = {
    order: { mode: 'orderpay', payload, display: { items, totalPrice, currency } },
    context: { masterId, payerCardId: cardId, personId, merchantIds, brandName },
    config: { availableMethods, onSuccess: finish },
  };
  const { status, result } = await cardPayments.show(request);
  if (status === 'success') finish(result);
  return status;
}
