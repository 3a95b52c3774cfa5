/** What the phone's search shows of a card, an offer, a message and a stamp card, in the language of the app. */
import { getBrandName, getCardDisplayName, getShortBrandName } from '@/cards/cardNames';
import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { formatCurrency } from '@/core/money/money';
import { formatDateTime } from '@/core/time/formatDateTime';
import { readTime } from '@/core/time/readTime';
import { getField, getText, parseJson } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { Reward } from '@/data/records/rewards/reward';
import { composeTitle, includesSearchToken, isNoCard, saysOffer, withoutCardWord } from './words';

export interface Presentation {
  readonly title: string;
  readonly displayName: string;
  readonly description: string;
}

type Master = CardMaster | null;

const firstFilled = (...texts: ReadonlyArray<string | null | undefined>): string =>
  texts.map((text) => text?.trim()).find(Boolean) ?? '';

const dayOf = (time: Date | number): string => formatDateTime(time).format('lyx');
/** The day of something that is still ahead. */
const dayAhead = (time: Date | null, now: number): string => (time && time.getTime() > now ? dayOf(time) : '');
const brandOf = (master: Master, ...others: ReadonlyArray<string | null | undefined>): string =>
  firstFilled(master && getBrandName(master), ...others);

// --- cards

function invite(name: string): string {
  const called = withoutCardWord(name);
  if (!called) return translate('spotlight.card.showYourCardUnnamed');
  return translate(isNoCard(called) ? 'spotlight.card.showYourItem' : 'spotlight.card.showYourCard', { name: called });
}

export function describeCard(card: Card, master: CardMaster): Presentation {
  const name = getCardDisplayName(card, master).trim();
  if (!isCustomCard(master.id)) {
    const title = getShortBrandName(master).trim() || name;
    return { title, displayName: title, description: invite(name || title) };
  }
  const title = name || translate('card.custom');
  const text = name ? 'spotlight.card.openInOrvik' : 'spotlight.card.showYourCardUnnamed';
  return { title, displayName: title, description: translate(text) };
}

// --- offers and tickets

export const nameOfOffer = (offer: Offer): string =>
  translateEntity(offer, 'name') || translateEntity(offer, 'title') || offer.brand || '';

function describeTicket(ticket: Offer, name: string, now: number): string {
  const { venue, place, checkin, startTime, endTime } = ticket;
  const starts = [checkin?.startTime, startTime].map((time) => (time ? readTime(time) : 0));
  const moment = starts.find((time) => time > 0);
  const expiry = dayAhead(endTime, now);
  if (moment) {
    const where = firstFilled(getText(venue, 'name'), getText(place, 'name'), getText(venue, 'shortAddress'), name);
    const time = formatDateTime(moment).format('LTN');
    return translate('spotlight.ticketCheckInAt', { venue: where, time, date: dayOf(moment) });
  }
  return expiry ? translate('spotlight.ticketCheckInBefore', { name, expiry }) : name;
}

export function describeOffer(offer: Offer, master: Master, now: number): Presentation | null {
  const name = nameOfOffer(offer);
  const brand = brandOf(master, offer.brand);
  if (!name || !brand) return null;
  const title = composeTitle(brand, name, offer.brand ?? '');
  if (offer.kind === OfferKind.TICKET) {
    return { title, displayName: title, description: describeTicket(offer, name, now) };
  }
  const expiry = dayAhead(offer.endTime, now);
  const called = saysOffer(name) ? name : `${name} ${translate('widgets.offer', { count: 1 }).toLowerCase()}`.trim();
  const description = expiry ? translate('spotlight.offerRedeemBefore', { name: called, expiry }) : name;
  return { title, displayName: title, description };
}

// --- messages and receipts

export const subjectOf = (message: Message): string =>
  firstFilled(translateEntity(message, 'subject'), message.subject);

export function describeMessage(message: Message, master: Master): Presentation | null {
  const subject = subjectOf(message);
  const title = brandOf(master, message.sender?.name);
  if (!subject || !title) return null;
  const displayName = includesSearchToken(subject, title)
    ? subject
    : translate('spotlight.message.brandSubject', { brand: title, subject });
  return { title, displayName, description: translate('spotlight.message.subjectOpenInOrvik', { subject }) };
}

/** What the receipt's page has stored of its order. */
export function readOrder(message: Message) {
  const stored = parseJson(getText(message, '_localStates'));
  const paid = new Date(getText(stored, 'order.when.paid') ?? Number.NaN);
  return {
    number: getText(stored, 'order.receipt.number'),
    amount: getField(stored, 'order.amount', 'number'),
    currency: getText(stored, 'order.currency'),
    paid: Number.isNaN(paid.getTime()) ? undefined : paid,
  };
}

export function describeReceipt(message: Message, master: Master): Presentation {
  const brand = brandOf(master, message.sender?.name, translate('spotlight.receipt.titleFallback'));
  const { amount, currency, paid } = readOrder(message);
  const day = paid ?? message.when?.sent;
  const displayName = day
    ? translate('spotlight.receipt.brandReceiptOn', { brand, date: dayOf(day) })
    : translate('spotlight.receipt.brandReceipt', { brand });
  const description =
    amount !== undefined && currency
      ? translate('spotlight.receipt.paidOpenInOrvik', { amount: formatCurrency(amount, { currency }).formatted })
      : translate('spotlight.receipt.openInOrvik');
  return { title: brand, displayName, description };
}

// --- stamp cards

export const rewardTexts = (reward: Reward) => ({
  name: firstFilled(translateEntity(reward, 'name'), reward.name),
  brand: firstFilled(translateEntity(reward, 'brand'), reward.brand),
});

export function describeReward(reward: Reward, master: Master, now: number): Presentation {
  const { brand, name: ownName } = rewardTexts(reward);
  const name = ownName || brand;
  const brandTitle = brandOf(master, brand);
  const title = brandTitle || name || translate('spotlight.reward.titleFallback');
  const expiry = dayAhead(reward.endTime, now);
  return {
    title,
    displayName: brandTitle ? composeTitle(brandTitle, name, brand) : title,
    description:
      expiry && name
        ? translate('spotlight.rewardEarnUntil', { name, expiry })
        : translate('spotlight.card.openInOrvik'),
  };
}
