/** Which reminders the phone should hold, worked out of the records and the clock alone. */

import { groupBy } from '@/core/util/groupBy';
import type { PlainObject } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { type Brand, planCard, type RemindedCard } from './cardReminders';
import { planOffersOfCards, type RemindedOffer } from './offerReminders';
import { planBag, planMessage, planWidgetData, type RemindedMessage } from './otherReminders';
import { type Candidate, type Preference, type Reminder, WEIGHTS } from './reminder';

/** Only what the person can find in the app. */
export interface ReminderRecords {
  readonly cards: readonly RemindedCard[];
  readonly masters: readonly Brand[];
  readonly offers: readonly RemindedOffer[];
  readonly messages: readonly RemindedMessage[];
  /** Each card's current bag, as it is stored. */
  readonly bags: ReadonlyMap<string, PlainObject>;
  readonly widgetData: ReadonlyArray<Pick<WidgetData, 'cardId' | 'data'>>;
}

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** A phone that saves its battery shows them late; until then they are still to come. */
const LATE_MS = HOUR;
/** Phones hold no unlimited number, and refuse the ones that come last. */
const MOST = 50;
/** A reminder that is this much further off counts half. */
const HALVED_EVERY = 7 * DAY;

const scoreOf = ({ kind, fireAt }: Candidate, now: Date): number =>
  WEIGHTS[kind] * 0.5 ** ((fireAt.getTime() - now.getTime()) / HALVED_EVERY);

/** Everything to remind of. Worked out as it is asked for, card by card: all of it takes longer than a frame. */
export function* planCandidates(
  { cards, masters, offers, messages, bags, widgetData }: ReminderRecords,
  preferences: { readonly card: Preference; readonly offer: Preference },
): Generator<Candidate> {
  const masterById = new Map(masters.map((master) => [master.id, master]));
  const masterByCard = new Map(cards.map(({ id, masterId }) => [id, masterById.get(masterId)]));
  for (const card of cards) yield* planCard(card, masterByCard.get(card.id), preferences.card);
  for (const ofCard of groupBy(offers, ({ cardId }) => cardId).values()) {
    yield* planOffersOfCards(ofCard, preferences.offer);
  }
  yield* messages.flatMap(planMessage);
  for (const [cardId, bag] of bags) yield* planBag(cardId, bag, masterByCard.get(cardId));
  yield* widgetData.flatMap((data) => planWidgetData(data, masterByCard.get(data.cardId)?.id));
}

/** Of those that are still to come, the ones that matter most. */
export const chooseReminders = (candidates: readonly Candidate[], now: Date): Reminder[] =>
  candidates
    .filter(({ fireAt }) => fireAt.getTime() > now.getTime() - LATE_MS)
    .map((reminder) => ({ reminder, score: scoreOf(reminder, now) }))
    .sort((one, other) => other.score - one.score)
    .slice(0, MOST)
    .map(({ reminder }) => ({ ...reminder, body: reminder.body() }));
