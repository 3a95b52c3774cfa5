/** A card's tickets: those of one event on each other, and each let in from here. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getField, getText, objectsIn } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { admitsMore } from '@/data/records/offers/offerState';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useMoment } from './hooks/useMoment';
import { indexOfPage } from './lists/pages';
import { groupTicketsByDate } from './lists/ticketDates';
import { isUnused, pageOfNext, stackTickets } from './lists/ticketStacks';
import { CardsScreen } from './screen/CardsScreen';
import { RowList } from './screen/RowList';
import { TICKET_ROW_HEIGHT, TicketRow } from './screen/TicketRow';
import { useAskedOffers, useOpeningWish } from './screen/useAskedOffers';
import { usePages } from './screen/usePages';
import { TicketCard } from './TicketCard';
import { useTicketEta } from './useVenue';

const KINDS = [OfferKind.TICKET];

/** Without tickets of their own these are the card's. */
function readParams(params: unknown) {
  const tickets = getField(params, 'tickets', 'list');
  return {
    cardId: getText(params, 'cardId'),
    ticketId: getText(params, 'ticketId'),
    ids: tickets && objectsIn(tickets).flatMap((ticket) => getText(ticket, 'id') ?? []),
  };
}

/** The events whose tickets lie side by side instead of on each other. */
function useSpread(tickets: readonly Offer[], asked: string | undefined) {
  const [spread, setSpread] = useState<readonly string[]>([]);
  const [lastAsked, setLastAsked] = useState<string>();
  const now = useMoment(tickets);
  const groups = useMemo(() => groupTicketsByDate(tickets, now), [tickets, now]);
  const stacks = useMemo(() => stackTickets(groups.sorted, now, spread), [groups, now, spread]);
  const spreadOut = (event: string): void => setSpread((known) => (known.includes(event) ? known : [...known, event]));
  /** Somebody wants to see this one: below others it would stay out of sight. */
  const uncover = (id: string): void => {
    const stack = stacks[indexOfPage(stacks, id)];
    if (stack && stack.id !== id) spreadOut(stack.event);
  };
  if (asked !== undefined && asked !== lastAsked && indexOfPage(stacks, asked) >= 0) {
    setLastAsked(asked);
    uncover(asked);
  }
  const fold = (event: string): void => setSpread((known) => known.filter((one) => one !== event));
  return { ...groups, stacks, spreadOut, fold, uncover };
}

export function TicketScreen() {
  const { t } = useTranslation();
  const { isNarrow } = useTheme();
  const navigation = useNavigation();
  const { cardId, ticketId, ids } = readParams(useRoute().params);
  const { records, reach } = useAskedOffers({ cardId, ids, kinds: KINDS }, ticketId);
  // Seats in the order in which they were issued.
  const tickets = useMemo(() => records.filter(({ kind }) => kind === OfferKind.TICKET).reverse(), [records]);
  const byId = useMemo(() => new Map(tickets.map((ticket) => [ticket.id, ticket])), [tickets]);
  const { upcoming, past, stacks, spreadOut, fold, uncover } = useSpread(tickets, ticketId);
  const [isBusy, setBusy] = useState(false);
  const { pages, index, select, ask } = usePages(stacks, { asked: ticketId, isBusy });
  const page = pages[index];
  const current = page && byId.get(page.id);
  const eta = useTicketEta(current);

  const show = (id: string): void => {
    uncover(id);
    ask(id);
  };
  useEventSubscription(
    Events.TICKET_NAVIGATE,
    (request) => {
      if (request.cardId !== cardId) return;
      reach(request.ticketId);
      show(request.ticketId);
    },
    [cardId],
  );
  useOpeningWish('ticketId', ticketId, pages, index);

  const isEmpty = tickets.length === 0;
  useEffect(() => {
    if (isEmpty && navigation.canGoBack()) navigation.goBack();
  }, [isEmpty, navigation]);

  /** Of which event somebody is in now. */
  const [entered, setEntered] = useState<string>();
  useEffect(() => {
    if (entered === undefined || isBusy) return;
    setEntered(undefined);
    const isOpen = (id: string): boolean => {
      const ticket = byId.get(id);
      return ticket !== undefined && (isUnused(ticket) || admitsMore(ticket));
    };
    select(pageOfNext(pages, index, entered, isOpen));
  }, [entered, isBusy, pages, index, byId, select]);

  const folding = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(folding.current), []);
  /** The others slide behind the first one, which has to be in front by then. */
  const foldUp = (event: string): void => {
    const first = pages.findIndex((one) => one.event === event && one.spread);
    const wait = first === index ? 0 : DURATION_STANDARD + 50;
    if (first >= 0) select(first);
    clearTimeout(folding.current);
    folding.current = setTimeout(() => fold(event), wait);
  };

  const sections = [
    { title: t('ticket.list.upcoming'), ids: upcoming.map(({ id }) => id) },
    { title: t('ticket.list.past'), ids: past.map(({ id }) => id) },
  ];
  return (
    <CardsScreen
      title={t('ticket.screen.title')}
      widgetKey="ticket"
      pages={pages}
      index={index}
      current={current}
      isBusy={isBusy}
      onIndex={select}
      onSelect={show}
      renderCard={({ id, ids: stack, event, groupCheckin, spread }, place, size) => {
        const ticket = byId.get(id);
        return ticket ? (
          <TicketCard
            ticket={ticket}
            stack={stack.length > 1 ? stack.flatMap((one) => byId.get(one) ?? []) : undefined}
            groupCheckin={groupCheckin}
            {...size}
            isActive={place === index}
            eta={place === index ? eta : null}
            onBusy={setBusy}
            onCheckedIn={() => setEntered(event)}
            spread={spread}
            onExpand={() => spreadOut(event)}
            onCollapse={() => foldUp(event)}
          />
        ) : null;
      }}
      renderList={({ onPress, ...list }) => (
        <RowList
          {...list}
          sections={sections.filter((section) => section.ids.length > 0)}
          rowHeight={isNarrow ? TICKET_ROW_HEIGHT.narrow : TICKET_ROW_HEIGHT.usual}
          renderRow={(id) => <TicketRow id={id} onPress={onPress} />}
        />
      )}
      empty={null}
    />
  );
}
