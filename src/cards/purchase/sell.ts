/** One sale, from the ways to pay to what follows the payment. */

import type { CheckoutPayload } from '@/commerce/orders';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { getValue } from '@/core/util/objects';
import { paysForMoney } from '@/payments/methods';
import type { PaymentLine, PaymentOutcome, PaymentRequest } from '@/payments/request';
import { untilLeft } from '@/payments/untilLeft';
import type { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { SaleRefusal, SaleRefused } from './refusals';

export interface Sale {
  readonly checkoutPayload: CheckoutPayload;
  readonly items: readonly PaymentLine[];
  readonly allowedMethodTypes?: readonly PaymentMethodType[];
  /** What is sold is money on a card. */
  readonly isMoney?: boolean;
  readonly brandName: string;
  /** Merchants whose staff may take the money by hand. */
  readonly merchantIds?: readonly string[];
}

/**
 * Lets the person pay and calls `onPaid` if the money has gone, once the sheet has said so. Settles when nothing can
 * be charged any more, or with "left" when the person has closed the sheet of a payment that goes on: that one ends
 * when they buy anew. What costs nothing is ordered at once, whether or not there is a way to pay.
 */
export async function sell(sale: Sale, onPaid: (result: unknown) => void): Promise<PaymentOutcome['status'] | 'left'> {
  const { checkoutPayload: payload, items, allowedMethodTypes, brandName, merchantIds } = sale;
  const { masterId, personId, currency, totalPrice } = payload.order;
  const { cardId } = payload.options;
  const services = getPartyServices();
  // The next person has nothing to do with it; the buyer gets the card with the next synchronisation.
  const finish = (result: unknown): void => {
    if (hasPartyServices() && getPartyServices() === services) onPaid(result);
  };
  if (totalPrice === 0) {
    const reply = await services.orderService.submitOrderPay(payload);
    finish({ syncData: getValue(reply, 'sync') });
    return 'success';
  }
  const { cardPayments } = services;
  const query = { cardId, masterId, personId, currency, allowedMethodTypes };
  const methods = await cardPayments.getAvailableMethods(query);
  const availableMethods = sale.isMoney ? methods.filter(paysForMoney) : methods;
  if (availableMethods.length === 0) throw new SaleRefused(SaleRefusal.NO_METHODS);

  const request: PaymentRequest = {
    order: { mode: 'orderpay', payload, display: { items, totalPrice, currency } },
    context: { masterId, payerCardId: cardId, personId, merchantIds, brandName },
    config: { availableMethods },
  };
  const { status } = await untilLeft(request, async (given) => {
    const outcome = await cardPayments.show(given);
    if (outcome.status === 'success') finish(outcome.result);
    return outcome;
  });
  return status;
}
