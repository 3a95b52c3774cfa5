/**
 * The rules of a card's bags, as its program or a widget writes them. Everything is optional, and what
 * comes from the server may be null wherever a list or an object could stand.
 */
import type { PlainObject } from '@/core/util/objects';
import type { PickupLocationType } from '../vocabulary';

type Maybe<T> = T | null | undefined;

export type Range = { readonly min?: Maybe<number>; readonly max?: Maybe<number> };
export type VariantLimit = Range & { readonly increment?: Maybe<number> };

/** `month` is 1 to 12. */
type Day = { readonly year: number; readonly month: number; readonly day: number };
/** `day` is 1 (Monday) to 7 (Sunday), `time` hour × 100 + minute. */
type WeeklyTime = { readonly day: number; readonly time: number };
export type WeeklyPeriod = { readonly open: WeeklyTime; readonly close: WeeklyTime };

/** A percentage takes its part of the subtotal. */
export type Fee = { readonly type?: string; readonly value?: number; readonly label?: string };

/** A fee, or fees that depend on the day and the hour. */
export type FeeConfig = Fee & {
  readonly base?: Maybe<Fee>;
  /** Both days count. */
  readonly schedule?: Maybe<readonly { readonly from: Day; readonly to: Day; readonly fee?: Fee }[]>;
  readonly periods?: Maybe<readonly { readonly periods?: Maybe<readonly WeeklyPeriod[]>; readonly fee?: Fee }[]>;
};

/** `qualifier` is a condition on the address, perhaps as text; without it every address belongs. */
export type Zone = {
  readonly price?: Maybe<number>;
  readonly countryCode?: Maybe<string>;
  readonly qualifier?: PlainObject | string | null;
};

type Scheduling = {
  readonly prescheduled?: unknown;
  readonly scheduleDayRange?: unknown;
  /** Minutes. */
  readonly leadTime?: Maybe<number>;
  readonly timeslot?: unknown;
};

type Offered = PlainObject & {
  readonly fee?: Maybe<FeeConfig>;
  readonly availability?: Maybe<{ readonly check?: boolean }>;
};
type Priced = Offered & Scheduling & { readonly pricing?: Maybe<{ readonly zones?: Maybe<readonly Zone[]> }> };
type DeliveryRules = Priced & { readonly countries?: Maybe<readonly string[]> };
export type PickupRules = Priced & {
  readonly type?: PickupLocationType;
  readonly images?: Maybe<readonly string[]>;
  /** Address of the service that knows the convenience stores. */
  readonly lookup?: Maybe<string>;
  readonly brands?: Maybe<readonly string[]>;
  readonly countries?: Maybe<readonly string[]>;
};

/** A way that stands here is offered. */
export type FulfillmentRules = {
  readonly deliver?: Maybe<DeliveryRules>;
  readonly pickup?: Maybe<readonly PickupRules[]>;
  readonly store?: Maybe<Offered>;
  readonly dinein?: Maybe<Offered>;
  readonly vending?: Maybe<Offered>;
  readonly digital?: Maybe<Offered>;
};

/** An offer whose discount a bag may earn. */
export type PolicyOffer = {
  readonly id?: string;
  readonly masterId?: string;
  readonly name?: string;
  readonly brand?: string;
  readonly title?: string;
  readonly discount?: Maybe<PlainObject>;
  readonly redemption?: Maybe<{
    readonly limit?: Maybe<number>;
    /** Each offer of the master can be used, not only one of them. */
    readonly multiple?: Maybe<boolean>;
    readonly startTime?: unknown;
    readonly endTime?: unknown;
    readonly channels?: Maybe<readonly string[]>;
  }>;
  readonly images?: Maybe<readonly { readonly url?: Maybe<string> }[]>;
};

export type BagPolicy = {
  /** The channel by which orders of the bag are sold. */
  readonly channel?: Maybe<string>;
  readonly payments?: Maybe<{ readonly enabled?: boolean }>;
  readonly limit?: Maybe<{
    readonly quantity?: Maybe<Range>;
    readonly totalPrice?: Maybe<Range>;
    readonly noRewards?: boolean;
    readonly variants?: Maybe<Readonly<Record<string, VariantLimit | undefined>>>;
    /** At most so many of these variants together. */
    readonly clusters?: Maybe<
      readonly { readonly variants?: Maybe<readonly string[]>; readonly max?: Maybe<number> }[]
    >;
  }>;
  readonly checkout?: Maybe<PlainObject & { readonly startTime?: unknown; readonly endTime?: unknown }>;
  readonly modify?: Maybe<PlainObject>;
  /** `itemsTTL` is the number of days that a bag lives. */
  readonly options?: Maybe<PlainObject & { readonly itemsTTL?: Maybe<number> }>;
  readonly receipt?: Maybe<{ readonly cardMasterIds?: Maybe<readonly string[]>; readonly form?: unknown }>;
  readonly offers?: Maybe<readonly PolicyOffer[]>;
  /** Masters whose offers the person can't use here. */
  readonly excludeOffers?: Maybe<readonly string[]>;
  readonly fulfillments?: Maybe<FulfillmentRules>;
  readonly reward?: unknown;
  readonly addon?: unknown;
};
