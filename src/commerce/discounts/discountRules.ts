import type { PlainObject } from '@/core/util/objects';
import type {
  DiscountAllocationMethod,
  DiscountKind,
  DiscountTargetType,
  DiscountUse,
} from '@/data/records/offers/offerVocabulary';

type Maybe<T> = T | null | undefined;

/** A product of the brand that a discount may put into the bag. */
export type CatalogueItem = {
  readonly variantId?: string;
  readonly sku?: string;
  readonly productId?: string;
  readonly title?: string;
  readonly unitPrice?: number;
  readonly images?: readonly string[];
  readonly tags?: readonly string[] | string;
};

/** Conditions: on the whole bag, on what has to be bought, and on what gets cheaper. */
export type Qualifiers = {
  readonly redeem?: PlainObject | null;
  readonly prerequisite?: PlainObject | null;
  readonly entitled?: PlainObject | null;
};

/** "Buy two, get one" has both. Brands write them into the discount itself or into what it entitles to. */
type Quantities = {
  readonly prerequisiteQuantity?: Maybe<number>;
  readonly entitledQuantity?: Maybe<number>;
};

/** The discount of an offer, as its brand describes it. A percentage's `value` is a fraction. */
export type OfferDiscountRules = Quantities & {
  readonly id?: string;
  readonly name?: Maybe<string>;
  readonly kind?: Maybe<string>;
  readonly value?: Maybe<number>;
  readonly currency?: Maybe<string>;
  readonly use?: Maybe<string>;
  readonly priority?: Maybe<number>;
  /** Masters of offers whose discounts it doesn't share a line with. */
  readonly excludeOffers?: Maybe<readonly string[]>;
  readonly targetType?: Maybe<string>;
  readonly targetSelection?: Maybe<string>;
  readonly qualifiers?: Maybe<Qualifiers>;
  /** `remain` is how many times "buy two, get one" still applies. */
  readonly allocation?: Maybe<{
    readonly method?: string;
    readonly limit?: Maybe<number>;
    readonly remain?: Maybe<number>;
  }>;
  readonly entitled?: Maybe<Quantities & { readonly items?: Maybe<readonly CatalogueItem[]> }>;
  readonly images?: Maybe<readonly { readonly url?: Maybe<string> }[]>;
};

/** An offer whose discount a bag may earn. */
export interface DiscountCandidate {
  readonly id: string;
  readonly masterId?: string;
  /** Each offer of the master can be used, not only one of them. */
  readonly multiple?: boolean;
  readonly discount: OfferDiscountRules;
}

/** A discount that the bag earns. */
export interface QualifiedDiscount {
  readonly id: string;
  readonly offerId: string;
  readonly offerMasterId: string;
  readonly name?: string;
  readonly kind: DiscountKind;
  readonly value: number;
  readonly currency?: string;
  readonly use?: DiscountUse;
  readonly priority: number;
  readonly excludeOffers: readonly string[];
  readonly targetType?: DiscountTargetType;
  readonly targetSelection?: string;
  readonly qualifiers: Qualifiers;
  readonly allocation: {
    readonly method: DiscountAllocationMethod;
    readonly limit: number | null;
    readonly remain: number | null;
  };
  readonly multiple: boolean;
  readonly images?: readonly { readonly url?: string | null }[];
  readonly isBuyXgetY: boolean;
  readonly prerequisiteQuantity: number;
  readonly entitledQuantity: number;
  /** It takes the whole price. */
  readonly isGift: boolean;
  readonly entitledItems: readonly CatalogueItem[];
  /** What it would take off. */
  readonly save: number;
  /** What of its value the bag can't use. */
  readonly waste: number;
  /** What it has taken off. */
  readonly calculatedAmount?: number;
}
