import type { PaymentContext, PaymentRequest } from '@/payments/request';
import type { CheckoutRequest, PreparedCheckout } from './checkout';

type Shop = Pick<PaymentContext, 'merchantIds' | 'brandName'>;

/** What is paid for a bag, and how the payment finds its way back to it. */
export function toPaymentRequest(
  { checkoutId, payload }: PreparedCheckout,
  { bagData, cardId }: Pick<CheckoutRequest, 'bagData' | 'cardId'>,
  shop: Shop = {},
): Omit<PaymentRequest, 'config'> {
  const { masterId = '', name: bagName, fulfillment } = bagData;
  return {
    order: { mode: 'orderpay', payload },
    context: {
      masterId,
      payerCardId: cardId,
      personId: payload.personId,
      bagName,
      checkoutId,
      placeId: fulfillment?.destination?.placeId,
      fulfillmentType: fulfillment?.type,
      ...shop,
    },
  };
}
