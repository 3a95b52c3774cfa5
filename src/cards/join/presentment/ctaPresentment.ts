/** What a person can do with a card program now: join it, renew, upgrade, buy a gift card or open the card. */

import { buildDenominations, type GiftCardDenomination } from '@/cards/giftCards/denominations';
import { type CardMasterPricing, getCardMasterPricings, type Seller } from '@/cards/pricings';
import { SaleRefusal } from '@/cards/purchase/refusals';
import type { Qualification } from '@/cards/services/qualification';
import type { Refusal } from '@/cards/services/refusals';
import { isOver } from '@/core/time/period';
import { type Card, CardState } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type Display, extractDisplay, type Presented } from './display';
import { buildPlans, type PlanOption } from './plans';

export type MembershipStatus = 'upgrade' | 'renew' | 'join' | 'active' | 'pending';

const GIFT_CARD = 'giftcard';
const NOTHING_SOLD = { pricingName: '', requiresCardId: false };

export interface CTALabels {
  readonly viewCard: string;
  readonly addCard: string;
  readonly pricingUnavailable: string;
  readonly joinNow: string;
  readonly renewNow: string;
  readonly upgradeNow: string;
  readonly buyGiftCard: string;
}

const IN_ENGLISH: CTALabels = {
  viewCard: 'View Card',
  addCard: 'Add Card',
  pricingUnavailable: 'Pricing Unavailable',
  joinNow: 'Join',
  renewNow: 'Renew',
  upgradeNow: 'Upgrade',
  buyGiftCard: 'Buy Gift Card',
};

/** The person's card of a program that belongs together with this one. */
export interface RelatedCard {
  readonly id: string;
  readonly masterId: string;
  readonly displayName: string;
}

export interface CTAPresentment extends Display {
  readonly status: MembershipStatus;
  readonly isPaid: boolean;
  readonly ctaText: string;
  /** The person's card that is opened, renewed or upgraded. */
  readonly targetCardId?: string;
  /** Why a free program can't be joined. */
  readonly pendingReason?: Refusal;
  readonly pricing?: CardMasterPricing;
  /** Empty where nothing is sold. */
  readonly pricingName: string;
  /** A payment names the card that it is for. */
  readonly requiresCardId: boolean;
  readonly relatedCards?: readonly RelatedCard[];
  /** Only where there is a choice. */
  readonly plans?: readonly PlanOption[];
  readonly denominations?: readonly GiftCardDenomination[];
  readonly error?: SaleRefusal;
}

export type Offered = Presented & Seller & Pick<CardMaster, 'id' | 'features' | 'storedValue'>;
type Facts = Partial<Pick<Qualification, 'upgrade' | 'renew' | 'qualified' | 'reasons' | 'related'>>;
type Owned = Pick<Card, 'id' | 'endTime' | 'state' | 'when'>;
type Action = Omit<CTAPresentment, keyof Display | keyof typeof NOTHING_SOLD> & Partial<CTAPresentment>;

interface Standing {
  readonly status: MembershipStatus;
  readonly targetCardId?: string;
}

const isGiftCardProgram = ({ storedValue }: Pick<CardMaster, 'storedValue'>): boolean =>
  storedValue?.kind === GIFT_CARD;

export const isPaidProgram = (master: Pick<CardMaster, 'storedValue' | 'features'>): boolean =>
  isGiftCardProgram(master) || master.features?.pay2Join === true;

function resolveStatus({ upgrade, renew, qualified }: Facts, cards: Iterable<Owned>): Standing {
  const [upgradable] = upgrade?.cardIds ?? [];
  if (upgradable) return { status: 'upgrade', targetCardId: upgradable };
  const [renewable] = renew?.cardIds ?? [];
  if (renewable) return { status: 'renew', targetCardId: renewable };
  if (qualified) return { status: 'join' };
  const current = [...cards].find(({ endTime }) => !isOver(endTime));
  return current ? { status: 'active', targetCardId: current.id } : { status: 'pending' };
}

/**
 * A membership that waits to be paid for or registered doesn't count as held, but the server gives no second
 * one beside it: the person goes on with that card, and pays once.
 */
function findUnfinished(cards: Iterable<Owned>): Standing | undefined {
  const card = [...cards].find(({ state, when }) => state === CardState.PENDING && !when?.declined);
  return card && { status: 'active', targetCardId: card.id };
}

function presentFree(standing: Standing, { reasons = [] }: Facts, labels: CTALabels): Action {
  const pendingReason = standing.status === 'pending' ? reasons[0] : undefined;
  return { ...standing, isPaid: false, ctaText: labels.addCard, pendingReason };
}

const PAID_LABELS = { upgrade: 'upgradeNow', renew: 'renewNow', join: 'joinNow', pending: 'joinNow' } as const;

function presentPaid(
  master: Offered,
  standing: Standing & { status: keyof typeof PAID_LABELS },
  { related }: Facts,
  labels: CTALabels,
): Action {
  const { status } = standing;
  const pricingName = status === 'pending' ? 'join' : status;
  const pricings = getCardMasterPricings(master);
  const named = pricings.filter(({ name }) => name === pricingName);
  // A program without prices for renewals or upgrades sells them at the price of joining.
  const pricing = named[0] ?? pricings.find(({ name }) => name === 'join');
  if (!pricing) {
    const error = SaleRefusal.NOT_FOR_SALE;
    return { status: 'pending', isPaid: true, ctaText: labels.pricingUnavailable, pricingName: 'join', error };
  }
  const plans = buildPlans(named, master);
  const ctaText = labels[PAID_LABELS[status]];
  const relatedCards = related?.cards.map(({ id, masterId, cardName }) => ({ id, masterId, displayName: cardName }));
  return {
    ...standing,
    isPaid: true,
    ctaText,
    pricing,
    pricingName,
    requiresCardId: status !== 'join',
    ...(plans.length > 1 && { plans }),
    ...(relatedCards?.length && { relatedCards }),
  };
}

const presentGiftCards = (master: Offered, labels: CTALabels): Action => ({
  status: 'join',
  isPaid: true,
  ctaText: labels.buyGiftCard,
  pricingName: GIFT_CARD,
  denominations: buildDenominations(master),
});

/** `cards` are the person's cards of the program. Labels that are missing are English. */
export function resolveCTAPresentment(
  master: Offered,
  qualification: Facts,
  cards: Iterable<Owned>,
  given: Partial<CTALabels> = {},
): CTAPresentment {
  const labels = { ...IN_ENGLISH, ...given };
  const present = (): Action => {
    const isGift = isGiftCardProgram(master);
    const isPaid = isPaidProgram(master);
    const unfinished = isPaid && !isGift ? findUnfinished(cards) : undefined;
    const standing: Standing = unfinished ?? resolveStatus(qualification, cards);
    const { status } = standing;
    if (status === 'active') return { ...standing, isPaid, ctaText: labels.viewCard };
    if (isGift) return presentGiftCards(master, labels);
    return isPaid
      ? presentPaid(master, { ...standing, status }, qualification, labels)
      : presentFree(standing, qualification, labels);
  };
  return { ...NOTHING_SOLD, ...present(), ...extractDisplay(master) };
}
