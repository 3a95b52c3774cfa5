/** The rules of a bag with the offers that the person holds among them. */

import { translateEntity } from '@/core/i18n/translateEntity';
import { parseValueToDate } from '@/core/time/dateValues';
import { isOn } from '@/core/time/period';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import { serializeForSync } from '@/data/records/base/stringified';
import type { Offer } from '@/data/records/offers/offer';
import { OfferDiscountSchema } from '@/data/records/offers/offerParts';
import { DiscountKind, OfferKind, RedemptionChannelType } from '@/data/records/offers/offerVocabulary';
import type { BagPolicy, PolicyOffer } from '../policy/bagPolicy';

interface PolicySources {
  /** A widget's bag keeps the widget's rules. */
  readonly isWidgetBag: boolean;
  readonly existingPolicy?: BagPolicy;
  /** The program's. */
  readonly staticPolicy: BagPolicy;
  readonly memberOffers: readonly Offer[];
  /** Address of a picture for offers without one. */
  readonly fallbackImage?: string;
  readonly cardCurrency?: string;
}

/** Ids of the person's own offers, unlike names that a brand gives to offers in its rules. */
const RECORD_ID = /^[0-9a-f]{24}$/i;

const masterIdOf = (offer: PolicyOffer): string | undefined =>
  offer.masterId || getText(offer.discount, 'offerMasterId') || offer.id;

function normalizedDiscount(discount: PlainObject, masterId: string, currency: string | undefined): PlainObject {
  const { excludeOffers } = discount;
  return {
    ...discount,
    excludeOffers: Array.isArray(excludeOffers) ? excludeOffers : [],
    offerMasterId: masterId,
    currency: discount.currency ?? currency,
  };
}

function isActive({ redemption }: PolicyOffer, now: number): boolean {
  const [startTime, endTime] = [redemption?.startTime, redemption?.endTime].map(parseValueToDate);
  return isOn({ startTime, endTime }, now);
}

/** A cash voucher pays; it lowers no price. */
export const isCashVoucher = ({ kind, options, discount }: Offer): boolean =>
  kind === OfferKind.VOUCHER && Boolean(getValue(options, 'payment')) && discount?.kind === DiscountKind.FIXED;

/** Offers of some channels can't be used in the app. */
export function isSoldHere({ redemption }: Pick<Offer, 'redemption'>): boolean {
  const channels = redemption?.channels ?? [];
  return channels.length === 0 || channels.includes(RedemptionChannelType.ORVIK);
}

export function toPolicyOffer(
  offer: Offer,
  { fallbackImage, cardCurrency }: Pick<PolicySources, 'fallbackImage' | 'cardCurrency'> = {},
): PolicyOffer {
  const { id, masterId, redemption } = offer;
  const discount = serializeForSync(offer.discount ?? {}, OfferDiscountSchema.stringified);
  const images = offer.images.map(({ url }) => ({ url }));
  return {
    id,
    masterId,
    name: translateEntity(offer, 'name') || getText(discount, 'name') || '',
    brand: offer.brand ?? undefined,
    title: translateEntity(offer, 'title') ?? undefined,
    discount: normalizedDiscount(discount, masterId, cardCurrency),
    ...(redemption && { redemption: { limit: redemption.limit, multiple: redemption.multiple } }),
    ...(images.length > 0 ? { images } : fallbackImage && { images: [{ url: fallbackImage }] }),
  };
}

/** One offer of each master, unless each of them can be used. Those of the rules come before the person's own. */
function mergePolicyAndMemberOffers(policy: BagPolicy, sources: PolicySources): PolicyOffer[] {
  const { memberOffers, cardCurrency } = sources;
  const now = Date.now();
  const ofPolicy = policy.offers ?? [];
  const named = new Set(ofPolicy.map((offer) => offer.id || masterIdOf(offer)));
  const held = new Set(memberOffers.map(({ id }) => id));
  const masters = new Set(memberOffers.map(({ masterId }) => masterId));
  const joining = memberOffers.filter((offer) => {
    const { id, masterId, discount } = offer;
    const isAllowed = isSoldHere(offer) || named.has(id) || named.has(masterId);
    return discount && isAllowed && !isCashVoucher(offer) && !policy.excludeOffers?.includes(masterId);
  });
  // The person's own are taken as they are now: older versions have left them among the rules of a bag.
  const isOwn = ({ id = '' }: PolicyOffer) => held.has(id) || (RECORD_ID.test(id) && !masters.has(id));
  const current = ofPolicy
    .filter((offer) => isActive(offer, now) && !isOwn(offer))
    .map((offer) => ({
      ...offer,
      ...(offer.discount && { discount: normalizedDiscount(offer.discount, masterIdOf(offer) ?? '', cardCurrency) }),
    }));
  const taken = new Set<string>();
  return [...current, ...joining.map((offer) => toPolicyOffer(offer, sources))].filter((offer) => {
    if (offer.redemption?.multiple === true) return true;
    const masterId = masterIdOf(offer);
    if (!masterId || taken.has(masterId)) return false;
    taken.add(masterId);
    return true;
  });
}

export function buildBagPolicy(sources: PolicySources): BagPolicy {
  const { isWidgetBag, existingPolicy, staticPolicy } = sources;
  const policy = (isWidgetBag && existingPolicy) || staticPolicy;
  return { ...policy, offers: mergePolicyAndMemberOffers(policy, sources) };
}
