import { translate } from '@/core/i18n/translate';
import { parseValueToDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { groupBy } from '@/core/util/groupBy';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferOpen } from '@/data/records/offers/offerQuery';
import type { OfferFacts } from '@/data/records/offers/offerState';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { inDays } from './cardReminders';
import { reminderIds } from './ids';
import { type Candidate, onDay, type Preference, resolveNotifImagePath, spread, TEN_AM } from './reminder';

export type RemindedOffer = OfferFacts &
  Pick<
    Offer,
    'id' | 'masterId' | 'cardId' | 'kind' | 'brand' | 'name' | 'title' | 'visible' | 'deletedAt' | 'purgeTime'
  > & { readonly images?: ReadonlyArray<{ readonly url?: string | null }> | null };

const hourBefore = (at: Date): Date => new Date(at.getTime() - 3_600_000);

const isTicket = ({ kind }: RemindedOffer): boolean => kind === OfferKind.TICKET;

/** What happens to some of them at one time, the first of them in front. */
interface Occasion {
  readonly at: Date;
  readonly offers: readonly [RemindedOffer, ...RemindedOffer[]];
}

type TimeOf = (offer: RemindedOffer) => Date | null | undefined;

/** One for each id; the earliest comes first, so that the text stays the same however the records are read. */
function occasions(offers: readonly RemindedOffer[], timeOf: TimeOf, idOf: (offer: RemindedOffer, at: Date) => string) {
  const dated = offers.flatMap((offer) => {
    const at = timeOf(offer);
    return at ? [{ offer, at, id: idOf(offer, at) }] : [];
  });
  dated.sort((one, other) => one.at.getTime() - other.at.getTime() || (one.offer.id < other.offer.id ? -1 : 1));
  return [...groupBy(dated, ({ id }) => id)].flatMap(([id, group]): Array<Occasion & { readonly id: string }> => {
    const [first, ...others] = group;
    return first ? [{ id, at: first.at, offers: [first.offer, ...others.map(({ offer }) => offer)] }] : [];
  });
}

const leadTo = (widget: 'offer' | 'ticket', { id, cardId }: RemindedOffer) => ({
  route: [{ card: { id: cardId } }, { [widget]: { id } }],
});

/** At ten, or when the first of them is there. */
function startTimeOf({ id, at, offers }: Occasion & { readonly id: string }): Date {
  const usual = spread(onDay(at, 0, TEN_AM), id);
  return at > usual && !offers.some((offer) => isOfferOpen(offer, usual)) ? at : usual;
}

/** What the notification shows of them, and where it leads: the first stands for all. */
const showFirst = (widget: 'offer' | 'ticket', offers: Occasion['offers']) => {
  const [first] = offers;
  return {
    title: titleOf(first),
    image: resolveNotifImagePath(first.images?.[0]?.url),
    about: { model: 'Offer', ids: offers.map(({ id }) => id), cardId: first.cardId },
    nav: leadTo(widget, first),
  } as const;
};

const titleOf = ({ brand, name }: RemindedOffer): string => brand || name || '';

function planOffers(offers: readonly RemindedOffer[], { days, timeOfDay }: Preference): Candidate[] {
  if (days < 0) return [];
  const plan = (
    { id, ...occasion }: Occasion & { readonly id: string },
    kind: Candidate['kind'],
    fireAt: Date,
    body: (count: number) => string,
  ): Candidate[] => {
    // Nobody wants to hear of what they don't find then.
    const [first, ...others] = occasion.offers.filter((offer) => isOfferOpen(offer, fireAt));
    if (!first) return [];
    return [{ ...showFirst('offer', [first, ...others]), id, kind, fireAt, body: () => body(others.length + 1) }];
  };
  const ends = occasions(
    offers,
    ({ endTime }) => endTime,
    ({ cardId }, at) => reminderIds.offerExpiry(cardId ?? '', at),
  );
  const starts = occasions(
    offers,
    ({ startTime }) => startTime,
    ({ cardId }, at) => reminderIds.offerStart(cardId ?? '', at),
  );
  return [
    ...ends.flatMap((end) =>
      plan(end, 'expiry', spread(onDay(end.at, -days, timeOfDay), end.id), (count) =>
        translate('reminders.offer.expiry', { count, when: inDays(days) }),
      ),
    ),
    ...starts.flatMap((start) =>
      plan(start, 'offerStart', startTimeOf(start), (count) => translate('reminders.offer.start', { count })),
    ),
  ];
}

/** An hour ahead to the minute, at whatever time of the day: people are on their way by then. */
function planTickets(tickets: readonly RemindedOffer[]): Candidate[] {
  const kinds = [
    {
      kind: 'ticketStart',
      text: 'reminders.ticket.start',
      timeOf: ({ startTime }: RemindedOffer) => startTime,
      idOf: reminderIds.ticketStart,
    },
    {
      kind: 'ticketCheckin',
      text: 'reminders.ticket.checkin',
      timeOf: ({ checkin }: RemindedOffer) => parseValueToDate(checkin?.startTime),
      idOf: reminderIds.ticketCheckin,
    },
  ] as const;
  return kinds.flatMap(({ kind, text, timeOf, idOf }) => {
    const lasting = tickets.filter((ticket) => isOfferOpen(ticket, hourBefore(timeOf(ticket) ?? new Date(0))));
    return occasions(lasting, timeOf, ({ cardId, masterId }, at) => idOf(cardId ?? '', masterId, at)).map(
      ({ id, at, offers }) => ({
        ...showFirst('ticket', offers),
        id,
        kind,
        fireAt: hourBefore(at),
        body: () => translate(text, { title: offers[0].title ?? '', time: formatDateTime(at).format('LT') }),
      }),
    );
  });
}

export function planOffersOfCards(offers: readonly RemindedOffer[], preference: Preference): Candidate[] {
  const ofCards = offers.filter(({ cardId }) => cardId);
  return [
    ...planOffers(
      ofCards.filter((offer) => !isTicket(offer)),
      preference,
    ),
    ...planTickets(ofCards.filter(isTicket)),
  ];
}
