/** What follows when an order is refused: what the person reads, what helps, and whether they can mend it in the bag. */
import type { AppError } from '@/core/errors/appError';
import { COMMERCE, NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { extractOOSItems } from '@/payments/paymentErrors';
import type { BagItem, BagRecord } from '../bagRecord';
import type { CheckoutResult } from './checkout';

const { ORDER, PAYMENT: PAID } = Service;
const EMITTER = 'CheckoutOrchestrator';

type UserMessage = NonNullable<CheckoutResult['userMessage']>;

interface SystemActions {
  readonly networkAction?: 'showRequired' | 'showError';
  /** The phone's idea of the offers was wrong, or that of the program. */
  readonly syncCache?: boolean;
}

interface BagUpdates {
  readonly removeDiscounts?: boolean;
  readonly clearRewardData?: boolean;
  readonly clearInjectedItems?: boolean;
  /** Their ids. */
  readonly removeItems?: readonly string[];
  readonly updateItems?: ReadonlyArray<Partial<BagItem> & Pick<BagItem, 'id'>>;
  readonly recalculatePricing?: boolean;
}

interface ErrorHandlingOutcome {
  /** The checkout fails; without it the bag screen shows what to change. */
  readonly shouldThrow: boolean;
  readonly userMessage?: UserMessage;
  readonly systemActions?: SystemActions;
  /** For the checkout's own copy of the bag. */
  readonly bagUpdates?: BagUpdates;
}

interface Refusal {
  readonly error: AppError;
  readonly bagData: Pick<BagRecord, 'items'>;
  /** When the place of the order opens again. */
  readonly openingHoursMessage?: string;
}

type Route = (refusal: Refusal) => ErrorHandlingOutcome;

const wordsOf = ({ error }: Refusal): UserMessage => ({ title: translate('err.title'), message: errMessage(error) });

/** Some of the things are not to be had, so the discounts no longer hold either. */
const SHORT_BAG = {
  removeDiscounts: true,
  recalculatePricing: true,
  clearRewardData: true,
  clearInjectedItems: true,
};

function stockMessage({ error, bagData }: Refusal): UserMessage {
  const missing = extractOOSItems(error.code, error.details);
  const gone = missing.filter(({ quantity }) => quantity === 0).length;
  const count = gone || missing.length;
  if (count === 0) return wordsOf({ error, bagData });
  const low = translate('bag.itemLowStock', { count });
  const some = translate('bag.itemNoStock', { count });
  const all = translate('bag.itemNoStockAll', { count });
  if (bagData.items.length <= missing.length) return { title: all, message: gone > 0 ? all : low };
  if (gone === 0) return { title: low, message: low };
  return { title: gone < missing.length ? translate('bag.insufficientStock') : some, message: some };
}

const fails: Route = (refusal) => ({ shouldThrow: true, userMessage: wordsOf(refusal) });
const canBeMended: Route = (refusal) => ({ shouldThrow: false, userMessage: wordsOf(refusal) });
const isSpent: Route = (refusal) => ({ ...canBeMended(refusal), systemActions: { syncCache: true } });
const isShort: Route = (refusal) => ({
  shouldThrow: false,
  userMessage: stockMessage(refusal),
  bagUpdates: SHORT_BAG,
});

const ROUTES: ReadonlyMap<string, Route> = new Map<string, Route>([
  [NETWORK.NETWORK_OFFLINE, () => ({ shouldThrow: true, systemActions: { networkAction: 'showRequired' } })],
  [NETWORK.NETWORK_TIMEOUT, () => ({ shouldThrow: true, systemActions: { networkAction: 'showError' } })],
  [ORDER.DISCOUNT_CANNOT_USE, isSpent],
  [PAYMENT.PAYMENT_VOUCHER_UNUSABLE, isSpent],
  [
    ORDER.FULFILLMENT_UNAVAILABLE,
    (refusal) => ({
      shouldThrow: false,
      userMessage: {
        title: translate('bag.placeClosedTitle'),
        message: refusal.openingHoursMessage ?? errMessage(refusal.error),
      },
    }),
  ],
  [ORDER.ITEM_NO_STOCK, isShort],
  [ORDER.ITEM_NOT_FOUND, isShort],
  [PAID.AMOUNT_TOO_SMALL, canBeMended],
  [PAID.PAYMENT_TYPE_NOT_SUPPORTED, canBeMended],
  // Whoever follows the order hears when it is paid.
  [PAID.PAYMENT_PENDING, canBeMended],
  [PAID.PAYMENT_CANCELED, () => ({ shouldThrow: true })],
  ...[
    COMMERCE.ORDER_INVALID_QUANTITY,
    COMMERCE.ORDER_INVALID_AMOUNT,
    COMMERCE.ORDER_PRICE_MISMATCH,
    COMMERCE.ORDER_MINIMUM_NOT_MET,
    PAID.PAYMENT_DECLINED,
    PAID.PAYMENT_INSUFFICIENT_FUNDS,
    PAID.PAYMENT_FAILED,
    PAID.PAYMENT_CARD_EXPIRED,
    PAYMENT.PAYMENT_PROCESSING_ERROR,
    PAYMENT.PAYMENT_CARD_INVALID,
    PAYMENT.PAYMENT_INTENT_UNEXPECTED_STATE,
    PAYMENT.PAYMENT_METHOD_NOT_FOUND,
    PAYMENT.PAYMENT_PROVIDER_AUTH_FAILED,
  ].map((code) => [code, fails] as const),
]);

export function applyBagUpdates(bag: BagRecord, updates: BagUpdates): BagRecord {
  const { removeItems = [], updateItems = [], removeDiscounts, clearRewardData, clearInjectedItems } = updates;
  const items = bag.items
    .filter(({ id }) => !removeItems.includes(id))
    .map((item) => ({ ...item, ...updateItems.find(({ id }) => id === item.id) }));
  const changed = {
    ...bag,
    items,
    ...(removeDiscounts && { discountsApplied: [], totalDiscounts: 0 }),
    ...(clearRewardData && { toQualify: undefined, qualified: undefined }),
    ...(clearInjectedItems && { injectedItems: [] }),
  };
  if (!updates.recalculatePricing) return changed;
  const subtotalPrice = items.reduce((sum, { price }) => sum + price, 0);
  return { ...changed, subtotalPrice, totalPrice: subtotalPrice - changed.totalDiscounts };
}

export class ErrorHandler {
  constructor(private readonly bus: EventBus) {}

  /** Whether it is a matter of the order at all. */
  isBusinessError({ code }: AppError): boolean {
    return ROUTES.has(code);
  }

  handleError(refusal: Refusal): ErrorHandlingOutcome {
    return (ROUTES.get(refusal.error.code) ?? fails)(refusal);
  }

  executeSystemActions({ networkAction, syncCache }: SystemActions): void {
    if (networkAction === 'showRequired') this.publish(Events.UI_NETWORK_REQUIRED, {});
    if (networkAction === 'showError') {
      this.publish(Events.UI_TOAST_SHOW, {
        message: errMessage(NETWORK.NETWORK_TIMEOUT),
        type: 'error',
        duration: 4000,
      });
    }
    if (syncCache) {
      this.publish(Events.SYNC_MODEL_REQUESTED, { models: ['Settings', 'CardMaster', 'Card', 'Offer'] });
    }
  }

  private publish(event: string, data: object): void {
    this.bus.emit<string>(event, data, EMITTER);
  }
}
