/** What follows when an order is refused: which refusals the person can mend in the bag, and what else helps. */
import type { AppError } from '@/core/errors/appError';
import { COMMERCE, NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

const { ORDER, PAYMENT: PAID } = Service;

interface Consequence {
  /** The bag screen shows what to change; other refusals fail the checkout. */
  readonly isMendable?: boolean;
  /** Some of the things are not to be had, so the discounts no longer hold either. */
  readonly isShortOfStock?: boolean;
  readonly react?: (bus: EventBus) => void;
}

const EMITTER = 'CheckoutOrchestrator';
const MENDABLE: Consequence = { isMendable: true };
const SHORT: Consequence = { isMendable: true, isShortOfStock: true };
const FAILED: Consequence = {};

/** The phone's idea of the offers was wrong, or that of the program. */
const syncOffers = (bus: EventBus): void =>
  bus.emit(Events.SYNC_MODEL_REQUESTED, { models: ['Settings', 'CardMaster', 'Card', 'Offer'] }, EMITTER);

const CONSEQUENCES: ReadonlyMap<string, Consequence> = new Map<string, Consequence>([
  [ORDER.DISCOUNT_CANNOT_USE, { isMendable: true, react: syncOffers }],
  [ORDER.FULFILLMENT_UNAVAILABLE, MENDABLE],
  [ORDER.ITEM_NO_STOCK, SHORT],
  [ORDER.ITEM_NOT_FOUND, SHORT],
  [PAID.AMOUNT_TOO_SMALL, MENDABLE],
  [PAID.PAYMENT_TYPE_NOT_SUPPORTED, MENDABLE],
  ...[
    NETWORK.NETWORK_OFFLINE,
    NETWORK.NETWORK_TIMEOUT,
    COMMERCE.ORDER_INVALID_QUANTITY,
    COMMERCE.ORDER_INVALID_AMOUNT,
    COMMERCE.ORDER_PRICE_MISMATCH,
    COMMERCE.ORDER_MINIMUM_NOT_MET,
    PAID.PAYMENT_CANCELED,
    PAID.PAYMENT_DECLINED,
    PAID.PAYMENT_INSUFFICIENT_FUNDS,
    PAID.PAYMENT_FAILED,
    PAID.PAYMENT_CARD_EXPIRED,
    PAYMENT.PAYMENT_PROCESSING_ERROR,
    PAYMENT.PAYMENT_CARD_INVALID,
    PAYMENT.PAYMENT_INTENT_UNEXPECTED_STATE,
    PAYMENT.PAYMENT_METHOD_NOT_FOUND,
    PAYMENT.PAYMENT_PROVIDER_AUTH_FAILED,
  ].map((code) => [code, FAILED] as const),
]);

/** Undefined for what is no matter of the order. What went wrong the person reads where they ordered. */
export const consequenceOf = ({ code }: AppError): Consequence | undefined => CONSEQUENCES.get(code);
