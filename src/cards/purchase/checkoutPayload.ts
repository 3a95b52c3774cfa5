import { type CheckoutPayload, fromItems, toCheckoutPayload } from '@/commerce/orders';
import { type Credited, resolveThrough } from '@/commerce/through';
import { FulfillmentType, OrderPaymentType, OrderState } from '@/commerce/vocabulary';
import { getField, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';

interface CardOrder {
  readonly master: Pick<CardMaster, 'id' | 'commerce'>;
  readonly personId: string;
  /** The card that is paid for, renewed or upgraded; absent for new ones. */
  readonly cardId?: string;
  readonly items: Parameters<typeof fromItems>[0]['items'];
  readonly currency: string | undefined;
  readonly recipient?: PlainObject;
}

/** An order for cards. Nothing is added to their prices: no taxes, discounts or delivery. */
export function buildCheckoutPayload({ master, recipient, ...given }: CardOrder): CheckoutPayload {
  const credited: Credited | undefined = getField(master.commerce, 'attributedTo', 'object');
  return toCheckoutPayload({
    order: fromItems({
      ...given,
      masterId: master.id,
      state: OrderState.ACTIVE,
      ...(recipient && { fulfillment: { type: FulfillmentType.DIGITAL, recipient } }),
    }),
    type: OrderPaymentType.CARD,
    cardId: given.cardId,
    through: resolveThrough({ commerceAttributedTo: credited }),
  });
}
