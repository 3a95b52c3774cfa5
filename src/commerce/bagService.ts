/** Everything that changes the bags of a card, for screens, widgets, pages and actions alike. */
import type { PlainObject } from '@/core/util/objects';
import type { BagService as SharedBagService } from '@/shared/bag/bagService';
import type { Bag, NewBagItem } from './bag';
import type { BagPolicy } from './bagPolicy';
import type { BagAddon } from './bagRecord';
import type { CheckoutRequest, CheckoutResult, PreparedCheckout } from './checkout';
import type { FulfillmentChoice } from './fulfillmentChoice';
import type { Through } from './through';

/** What a shop has no more of than `quantity`. */
export interface OutOfStock {
  readonly variantId?: string;
  readonly sku?: string;
  readonly quantity?: number;
}

export interface BagService extends SharedBagService {
  getBagByName(cardId: string, bagName: string): Promise<Bag | null>;
  getCurrentBag(cardId: string): Promise<Bag | null>;
  createBag(cardId: string, bagName: string): Promise<Bag>;
  buildTransientBag(
    cardId: string,
    content: { items?: readonly PlainObject[]; policy?: BagPolicy; currency?: string },
  ): Promise<Bag>;
  clearBag(cardId: string, bagName: string): Promise<Bag>;

  addItem(
    cardId: string,
    bagName: string,
    item: Partial<NewBagItem> | PlainObject,
    options?: { toast?: boolean; through?: Through },
  ): Promise<Bag>;
  updateItem(cardId: string, bagName: string, itemId: string, changes: PlainObject): Promise<Bag>;
  updateItemQuantity(cardId: string, bagName: string, itemId: string, quantity: number): Promise<Bag>;
  removeItem(cardId: string, bagName: string, itemId: string): Promise<Bag>;
  setAddon(cardId: string, bagName: string, addon: BagAddon | PlainObject | null): Promise<Bag>;
  /** Without a tax id there is no receipt. Other fields go to the recipient. */
  setReceipt(cardId: string, bagName: string, receipt: PlainObject | null): Promise<Bag>;
  /** Null removes it, and none is proposed again. Fails with "place_closed" where nobody would serve it. */
  updateFulfillment(cardId: string, bagName: string, choice: FulfillmentChoice | null): Promise<Bag>;

  /** Works out discounts, gifts, fulfillment and totals anew. The same rules twice give the same bag. */
  applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: BagPolicy,
    bag?: unknown,
    source?: string,
    options?: { guest?: boolean },
  ): Promise<Bag>;
  /** Until `resetOffers`, in all bags of the card. */
  removeDiscount(cardId: string, bagName: string, offerMasterId: string, offerId?: string): Promise<Bag>;
  resetOffers(cardId: string, bagName: string): Promise<Bag>;
  applyInventory(cardId: string, bagName: string, items: readonly OutOfStock[]): Promise<void>;
  /** What is missing to the next reward. */
  calculateUpsellOpportunity(cardId: string, bagName: string, bag?: Bag): Promise<unknown>;

  /** While somebody looks at a bag it follows offers, check-ins, rewards and stock. */
  observeBag(cardId: string, bagName: string): void;
  unobserveBag(cardId: string, bagName: string): void;

  /** Locks the bag until the server has answered, or the person gives up. */
  prepareCheckout(request: CheckoutRequest): Promise<PreparedCheckout>;
  /** Orders what costs nothing. */
  executeCheckout(checkoutId: string): Promise<CheckoutResult>;
  /** After the payment sheet has paid. Never fails: whoever has paid gets an empty bag. */
  finalizeCheckout(checkoutId: string, paymentResult?: unknown): Promise<CheckoutResult>;
  /** Nothing was sent, or the server has refused it. */
  cancelCheckout(checkoutId: string, reason: string): Promise<void>;
}
