/**
 * A card's shopping bags, as brands' pages, widgets and actions use them. Whoever keeps the bags
 * hands the service in.
 */
import { Events } from '@/core/events/catalogue';
import { getField, type PlainObject } from '@/core/util/objects';

/** The bag of a card that nobody gave a name. */
export const DEFAULT_BAG = 'default';

/** After each of these a bag that is shown has to be read anew. */
export const BAG_CHANGES = [
  Events.BAG_ITEM_ADDED,
  Events.BAG_ITEM_REMOVED,
  Events.BAG_ITEM_UPDATED,
  Events.BAG_CLEARED,
] as const;

/** Whether a synchronisation that has ended can have changed them: the person may have filled or paid one elsewhere. */
export const bringsBags = (synchronised: unknown): boolean =>
  getField(synchronised, 'models', 'list')?.includes('WidgetData') === true;

/** One line of a bag. */
export interface BagItem {
  readonly id: string;
  readonly sku?: string;
  readonly variantId?: string;
  readonly kind?: string;
  readonly quantity?: number;
  readonly options?: readonly unknown[] | null;
}

/** Names a line by whatever the caller knows of it. */
export interface BagItemReference {
  readonly id?: string;
  readonly sku?: string;
  readonly variantId?: string;
}

export interface Bag {
  readonly id?: string;
  readonly name: string;
  /** The program of its card. */
  readonly masterId?: string;
  readonly items: readonly BagItem[];
  readonly currency: { readonly code: string };
  readonly fulfillment?: { readonly type: string } | null;
  readonly addon?: object | null;
  /** Its rules. */
  readonly policy?: object;
  /** A widget's or page's policy rules it. */
  readonly isWidget?: boolean;
  /** The line with the id, else the first with the sku, else the first of the variant. */
  resolveItemId(reference: BagItemReference): string | null | undefined;
  /** The bag as it is stored, and as pages get it. */
  toJSON(): PlainObject;
}

/** Null where the card has no such bag. What changes a bag fails while a checkout works with it. */
export interface BagService {
  getBagByName(cardId: string, bagName: string): Promise<Bag | null>;
  getCurrentBag(cardId: string): Promise<Bag | null>;
  /** Makes it the current one, too. */
  createBag(cardId: string, bagName: string): Promise<Bag>;
  /** A bag with prices that is kept nowhere. */
  buildTransientBag(cardId: string, content: { items: readonly PlainObject[]; policy?: PlainObject }): Promise<Bag>;
  /** The card needs no bag of the name yet. */
  switchCurrentBag(cardId: string, bagName: string): Promise<void>;
  clearBag(cardId: string, bagName: string): Promise<Bag>;

  /** Raises the quantity of a line that has the item's id already. `toast` is for whoever tells the person. */
  addItem(
    cardId: string,
    bagName: string,
    item: PlainObject,
    options?: { toast?: boolean; through?: PlainObject },
  ): Promise<Bag>;
  updateItem(cardId: string, bagName: string, itemId: string, changes: PlainObject): Promise<Bag>;
  /** 0 removes the line. */
  updateItemQuantity(cardId: string, bagName: string, itemId: string, quantity: number): Promise<Bag>;
  removeItem(cardId: string, bagName: string, itemId: string): Promise<Bag>;
  setAddon(cardId: string, bagName: string, addon: PlainObject | null): Promise<Bag>;

  /** Works out discounts and fulfilment anew. The source "widget" makes it a widget's bag for good. */
  applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: PlainObject,
    source?: string,
    options?: { guest?: boolean },
  ): Promise<Bag>;

  /** Whether a checkout works with the bag; without a name, with any of the card's. */
  isLocked(cardId: string, bagName?: string): boolean;
}
