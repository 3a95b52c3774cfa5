/** Which of somebody's offers a bag could use, by everything that can keep one from it. */

import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { getText, isObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { isSpendable } from '@/data/records/offers/offerState';
import {
  DiscountAllocationMethod,
  DiscountKind,
  DiscountTargetSelection,
  DiscountTargetType,
  DiscountUse,
  OfferKind,
} from '@/data/records/offers/offerVocabulary';
import type { BagRecord, DiscountApplied } from '../bagRecord';
import type { OfferDiscountRules, QualifiedDiscount } from '../discounts/discountRules';
import { buildQualificationContext, qualifyDiscounts } from '../discounts/discounts';
import type { PolicyOffer } from '../policy/bagPolicy';
import type { PolicyEngine, PolicyOptions } from '../policyEngine';
import { candidateOf } from '../service/offers';
import { isCashVoucher, isSoldHere, toPolicyOffer } from '../service/policy';

export interface QualificationRequest extends PolicyOptions {
  readonly bagData: BagRecord;
  readonly cardId: string;
  readonly timestamp: Date;
  /** Ids of offers or of their masters. */
  readonly excludeOffers?: readonly string[];
  readonly removedDiscounts?: readonly DiscountApplied[];
  /** Those that the rules of the bag bring. */
  readonly policyOffers?: readonly PolicyOffer[];
}

export function validateQualificationContext(request: QualificationRequest): void {
  const { bagData, cardId, timestamp, ...lists } = request;
  const { id, items = [] } = bagData ?? {};
  const isLine = ({ id: lineId, title, quantity }: BagRecord['items'][number]) => lineId && title && quantity > 0;
  const isList = (name: 'excludeOffers' | 'removedDiscounts' | 'policyOffers') =>
    [lists[name] === undefined || Array.isArray(lists[name]), `${name} must be an array`] as const;
  const checks: ReadonlyArray<readonly [isMet: unknown, message: string]> = [
    [items.length > 0, 'Qualification context requires non-empty bag'],
    [cardId, 'Qualification context requires cardId'],
    isList('excludeOffers'),
    isList('removedDiscounts'),
    isList('policyOffers'),
    [timestamp instanceof Date, 'Qualification context requires valid timestamp'],
    [id, 'Bag data requires valid ID'],
    [items.every(isLine), 'All bag items must have valid id, title, and positive quantity'],
  ];
  const broken = checks.find(([isMet]) => !isMet);
  if (broken) throw new AppError({ code: NETWORK.REQUEST_INVALID, message: broken[1] });
}

const isOneOf = (values: object, value: unknown): boolean => Object.values(values).includes(value);

/** What is wrong with a discount; nothing when it can be taken off. */
export function validateDiscount(discount: OfferDiscountRules | null | undefined, offerId?: string): string[] {
  const about = `of offer ${offerId ?? discount?.id}`;
  if (!discount) return [`There is no discount ${about}`];
  const { kind, value, qualifiers, use, targetType, targetSelection, allocation } = discount;
  const isShare = kind === DiscountKind.PERCENTAGE;
  const limit = allocation?.limit;
  const isWhole = targetSelection === DiscountTargetSelection.ALL;
  const checks: ReadonlyArray<readonly [isMet: boolean, what: string]> = [
    [isOneOf(DiscountKind, kind), 'kind'],
    [value != null && value > 0 && !(isShare && value > 1), 'value'],
    [isObject(qualifiers), 'qualifiers'],
    [isOneOf(DiscountUse, use), 'use'],
    [isOneOf(DiscountTargetType, targetType), 'target type'],
    [Boolean(targetSelection), 'target selection'],
    [isOneOf(DiscountAllocationMethod, allocation?.method), 'allocation'],
    [limit == null || limit > 0, 'limit'],
    [targetType !== DiscountTargetType.SHIPPING || isWhole, 'part of a delivery'],
  ];
  return checks.flatMap(([isMet, what]) => (isMet ? [] : [`Invalid ${what} ${about}`]));
}

const isRemovedDiscount = ({ id, masterId, redemption }: PolicyOffer, removed: readonly DiscountApplied[]): boolean =>
  removed.some(({ offerId, offerMasterId }) => (redemption?.multiple ? offerId === id : offerMasterId === masterId));

/** One of each master, unless each of them can be used. */
function applyOfferDeduplication<Candidate extends PolicyOffer>(offers: readonly Candidate[]): Candidate[] {
  const taken = new Set<string>();
  return offers.filter(({ masterId, redemption }) => {
    if (redemption?.multiple || !masterId) return true;
    const isFirst = !taken.has(masterId);
    taken.add(masterId);
    return isFirst;
  });
}

const isOfBrand = (offer: Offer, merchantId: string | undefined): boolean =>
  !offer.merchantId || offer.merchantId === merchantId;

/** Where a rule about offers is broken, only those that another one allows. */
function filterByPolicy(offers: readonly Offer[], { bagData, ...context }: QualificationRequest, engine: PolicyEngine) {
  const { violations } = engine.validateBag(bagData, context);
  const kept = engine.filterOffersByPolicy(offers);
  if (!violations.some(({ message }) => message.includes('offer'))) return kept;
  return kept.filter(({ id }) => engine.isActionAllowed(`offer_${id}`, bagData, context));
}

export function qualifyOffersFor(
  request: QualificationRequest,
  offers: readonly Offer[],
  engine: PolicyEngine,
): QualifiedDiscount[] {
  validateQualificationContext(request);
  const { bagData, merchantId, excludeOffers = [], removedDiscounts = [], policyOffers = [] } = request;
  const named = new Set(policyOffers.map(({ id }) => id));
  const now = new Date();
  const isWanted = (offer: Offer): boolean =>
    offer.kind === OfferKind.DISCOUNT &&
    (isSoldHere(offer) || named.has(offer.id)) &&
    !isCashVoucher(offer) &&
    isSpendable(offer, now) &&
    isOfBrand(offer, merchantId);
  const own = filterByPolicy(offers, request, engine)
    .filter(isWanted)
    .map((offer) => toPolicyOffer(offer));
  const candidates = applyOfferDeduplication([...policyOffers, ...own]).filter(
    (offer) =>
      validateDiscount(candidateOf(offer)[0]?.discount, offer.id).length === 0 &&
      !isRemovedDiscount(offer, removedDiscounts) &&
      !excludeOffers.includes(offer.masterId || getText(offer, 'id') || ''),
  );
  return qualifyDiscounts(null, buildQualificationContext(bagData), candidates.flatMap(candidateOf));
}
