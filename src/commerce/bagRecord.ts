/** A bag as it is stored, given to pages and made into an order. Money is in major units. */
import type { Asker } from '@/actions/asker';
import type { PlainObject } from '@/core/util/objects';
import type { BagPolicy, Fee } from './policy/bagPolicy';
import type { Through } from './through';
import type { DestinationType, FulfillmentType, PickupLocationType } from './vocabulary';

/** One choice of a product: a size, a sauce, or in a bundle another product with choices of its own. */
export type ChoiceValue = PlainObject & {
  readonly selected?: boolean;
  readonly price?: number;
  readonly quantity?: number;
  readonly options?: readonly ChoiceGroup[] | null;
  readonly bundles?: readonly ChoiceGroup[] | null;
};
export type ChoiceGroup = PlainObject & { readonly values?: readonly ChoiceValue[] | null };

/** `rate` is a fraction: 0.07 for 7 %. */
export type Tax = PlainObject & { readonly rate?: number };

/** What one discount took off; `index` is its place among the bag's discounts. */
type DiscountShare = { readonly discountId: string; readonly amount: number; readonly index: number };
/** The discounts on a line, or on the way in which the order reaches the person. */
export type DiscountShares = { readonly amount: number; readonly allocations: readonly DiscountShare[] };

export type BagItem = {
  /** Two additions with the same id are one line. */
  readonly id: string;
  readonly productId?: string;
  readonly variantId?: string;
  readonly merchantId?: string;
  readonly sku?: string;
  readonly title: string;
  readonly quantity: number;
  /** Of one piece, without its options and bundles. */
  readonly unitPrice?: number;
  /** Of the whole line: in a `Bag` the full price, in the stored record what is left after its discounts. */
  readonly price: number;
  /** A second factor of the price, for what is sold by measure. */
  readonly units?: number;
  readonly images?: readonly string[];
  readonly tags?: readonly string[];
  readonly properties?: readonly unknown[];
  readonly options?: readonly ChoiceGroup[] | null;
  readonly bundles?: readonly ChoiceGroup[] | null;
  /** Ways in which this can reach the person. Null: there is nothing to hand over. None: any way. */
  readonly fulfillments?: readonly string[] | null;
  readonly taxes?: readonly Tax[];
  readonly discount?: DiscountShares;
  /** The product's data hold until then. */
  readonly ttl?: string;
  readonly modifiedAt?: string;
  /** When it came into the bag, or an order left it there; absent as long as nobody has changed it since. */
  readonly begunAt?: string;
  /** A discount has put it into the bag, or part of its quantity. */
  readonly injected?: boolean;
  readonly offerMasterId?: string;
  /** Anybody can have written its words: a code, a link or a notification has put it into the bag. */
  readonly saidBy?: Asker['open'];
  readonly kind?: string;
  /** Of a booking, among other things: `slotId`, `bookingStart`, `bookingEnd`, `duration`, `admissionCount`. */
  readonly metadata?: PlainObject;
  /** What is known of the stock; never older than the bag's last load. */
  readonly status?: PlainObject & { readonly soldout?: boolean; readonly inventory?: number };
  /** Not stored. */
  readonly unitPriceMeasure?: PlainObject;
  /** Not stored. */
  readonly configurations?: unknown;
};

export type Position = { readonly key: string; readonly label?: string; readonly value: string };

/** Where an order goes. */
export type Destination = {
  readonly type: DestinationType;
  /** Our id of the place. */
  readonly id?: string;
  /** The shop system's id of the place where it has one, else ours. */
  readonly placeId?: string;
  readonly storeId?: string;
  readonly machineId?: string;
  readonly locationType?: PickupLocationType;
  readonly name?: string;
  readonly brand?: string;
  readonly house?: string;
  readonly level?: string;
  readonly unit?: string;
  readonly unitLevel?: string;
  readonly street?: string;
  readonly city?: string;
  readonly state?: string;
  readonly postCode?: string;
  readonly country?: string;
  readonly formatted?: string;
  readonly short?: string;
  /** Of the place's clock. */
  readonly timeZone?: string;
  readonly geo?: PlainObject;
  readonly external?: PlainObject;
  readonly cardMasterIds?: readonly string[];
  readonly fulfillments?: readonly unknown[];
  /** The table, the seat. */
  readonly position?: readonly Position[];
  /** Minutes for which somebody counts as being there. */
  readonly ttl?: number;
  readonly createdAt?: number;
  readonly expiresAt?: string;
};

/** ISO texts; `leadTime` in minutes. */
export type ScheduledTime = { readonly minTime?: string; readonly maxTime?: string; readonly leadTime?: number };

/** How the bag reaches the person. */
export type BagFulfillment = {
  readonly type: FulfillmentType;
  readonly price: number;
  readonly title?: string;
  readonly quantity?: number;
  readonly unitPrice?: number;
  readonly destination?: Destination;
  readonly recipient?: PlainObject;
  readonly note?: string;
  readonly scheduled?: ScheduledTime;
  readonly minTime?: string;
  readonly maxTime?: string;
  /** The check-in that it depends on. */
  readonly spot?: { readonly id: string; readonly expiresAt?: string };
  readonly image?: string;
  readonly fee?: Fee;
  readonly discount?: DiscountShares;
  /** From older versions. */
  readonly location?: { readonly name?: string; readonly address?: string };
};

/** Wrapping, a card, cutlery: what the person adds to the bag as a whole. */
export type BagAddon = { readonly price: number; readonly items: readonly AddonItem[] };
export type AddonItem = PlainObject & {
  readonly variantId?: string;
  readonly title?: string;
  readonly quantity?: number;
  readonly unitPrice?: number;
  readonly price?: number;
};

export type BagReceipt = { readonly taxId?: string };

export type BagCurrency = { readonly code: string; readonly symbol?: string; readonly precision: number };

/** A discount that is in force on a bag or an order. */
export type DiscountApplied = {
  readonly offerId: string;
  readonly offerMasterId?: string;
  readonly amount: number;
  readonly name: string;
  readonly kind?: string;
  readonly value?: number;
  readonly targetType?: string;
  readonly targetSelection?: string;
  readonly use?: string;
  readonly allocation?: { readonly method?: string; readonly limit?: number | null };
  readonly currency?: string;
  readonly priority?: number;
  /** Of "buy two, get one". */
  readonly entitled?: {
    readonly prerequisiteQuantity: number;
    readonly entitledQuantity: number;
    readonly items?: readonly PlainObject[];
  };
  /** Each offer of the kind can be used, not only one of them. */
  readonly multiple?: boolean;
  readonly image?: { readonly uri: string };
  readonly excludeOffers?: readonly string[];
  readonly modify?: boolean;
};

/** How much of something is left, by its sku. */
export type StockMarks = Readonly<Record<string, { readonly supply: number; readonly setAt: string }>>;

/** When the booked things of a bag begin, and for how many minutes. */
export type BookingSummary = {
  readonly productIds: readonly string[];
  readonly from: string;
  readonly duration: number;
};

export type BagRecord = {
  readonly id?: string;
  readonly name: string;
  readonly cardId?: string;
  readonly masterId?: string;
  readonly tenant: string;
  readonly items: readonly BagItem[];
  readonly subtotalPrice: number;
  readonly totalPrice: number;
  readonly totalDiscounts: number;
  readonly totalTax: number;
  readonly currency: BagCurrency;
  /** Else taxes come on top of the prices. */
  readonly taxIncluded: boolean;
  readonly taxes: readonly Tax[];
  readonly discountsApplied: readonly DiscountApplied[];
  readonly fulfillment?: BagFulfillment;
  readonly addon?: BagAddon;
  readonly receipt?: BagReceipt;
  readonly startTime?: string;
  /** After it the bag is gone. */
  readonly endTime?: string;
  readonly modifiedAt: string;
  readonly inventory?: StockMarks;
  readonly policy?: BagPolicy;
  readonly type?: string;
  readonly through?: Through;
  readonly toQualify?: unknown;
  readonly qualified?: unknown;
  /** What discounts have put into the bag. */
  readonly injectedItems: readonly { readonly variantId: string; readonly quantity: number }[];
  /** Its rules are those of a widget or a page, not those of the card's program. */
  readonly isWidget: boolean;
  /** These, as they were written: in `policy` stand the person's offers, too. */
  readonly widgetPolicy?: BagPolicy;
  /** It was decided once whether this bag gets a receipt. */
  readonly receiptAutoLoaded?: boolean;
  /** Ordered without a card. */
  readonly guest?: boolean;
  readonly booking?: BookingSummary;
};

/** All bags of a card. One that was only named so far is nothing but its name. */
export type BagData = {
  readonly current: string;
  readonly bags: readonly PlainObject[];
};

/** Where the bags of a card are kept: in its record, or in a message that sells something. */
export interface BagPersistence {
  /** Null where nothing is stored. A failure to read is a failure, never an empty list. */
  load(cardId: string): Promise<BagData | null>;
  /**
   * What this phone has worked out by itself, such as discounts, every phone can: it isn't sent, and gives way to
   * what the person has done to the bag on another one.
   */
  save(cardId: string, data: BagData, personId: string, options?: { readonly isWorkedOut?: boolean }): Promise<void>;
}
