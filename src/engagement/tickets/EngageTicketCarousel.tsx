/** Tickets over the whole screen, at the door for one: each can be let in from here. */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import type { Offer } from '@/data/records/offers/offer';
import { TicketCard } from '@/offers/TicketCard';
import { useShownOffers } from '@/offers/useShownOffers';
import { useTicketEta } from '@/offers/useVenue';
import { useView } from '@/offers/useView';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { useCarouselLayout } from '@/shared/ui/motion/useCarouselLayout';
import { PageDots } from '@/shared/ui/pager/PageDots';
import { Pager, type PagerHandle } from '@/shared/ui/pager/Pager';
import { unreachable } from '@/shared/ui/primitives/unreachable';

const EMITTER = 'EngageTicketCarousel';
/** Who stays so long has looked at it. */
const SEEN_AFTER_MS = 500;
const CONTEXT = { source: 'engagement-ticket' };
const log = logger(EMITTER);

interface EngageTicketCarouselProps {
  readonly offerIds: readonly string[];
  /** Comes from the modal. */
  readonly onClose: () => void;
}

function mark(ids: readonly string[], isSeen: boolean): void {
  // A sign-out may have closed it.
  if (!hasPartyServices()) return;
  getPartyServices()
    .offerService.markOffersAsNotified(ids, new Date(), isSeen, CONTEXT)
    .catch((cause: unknown) => log.warn('Failed to mark ticket as notified', { ids }, cause));
}

export function EngageTicketCarousel({ offerIds, onClose }: EngageTicketCarouselProps) {
  const { width } = useWindowDimensions();
  const { cardWidth, cardHeight, parallaxOffset } = useCarouselLayout();
  const shown = useShownOffers({ ids: offerIds });
  const tickets = offerIds.flatMap((id) => shown.find((ticket) => ticket.id === id) ?? []);
  const [index, setIndex] = useState(0);
  const [isBusy, setBusy] = useState(false);
  const pager = useRef<PagerHandle>(null);
  const current = tickets[index] ?? tickets[0];
  const eta = useTicketEta(current);
  useDoNotDisturb({ isReading: true });
  useMarks(offerIds, current);

  const isEmpty = tickets.length === 0;
  useEffect(() => {
    if (isEmpty) onClose();
  }, [isEmpty, onClose]);

  return (
    <View style={styles.screen}>
      <Pager
        ref={pager}
        items={tickets}
        keyOf={({ id }) => id}
        renderItem={(ticket, place) => (
          <View {...unreachable(place !== index)} style={styles.page}>
            <TicketCard
              ticket={ticket}
              width={cardWidth}
              height={cardHeight}
              isActive={place === index}
              eta={place === index ? eta : null}
              onBusy={setBusy}
              onClose={onClose}
            />
          </View>
        )}
        onSettle={setIndex}
        scrollEnabled={!isBusy && tickets.length > 1}
        width={width}
        height={cardHeight}
        parallaxOffset={parallaxOffset}
      />
      <PageDots
        count={tickets.length}
        index={index}
        name={`${index + 1} / ${tickets.length}`}
        color="#FFFFFF"
        onTurn={(place) => {
          if (!isBusy) pager.current?.scrollTo(place);
        }}
      />
    </View>
  );
}

/** Whoever gave it learns that the person has it. The others are no news any more either when this closes. */
function useMarks(offerIds: readonly string[], current: Offer | undefined): void {
  const [all] = useState(offerIds);
  const [seen] = useState(() => new Set<string>());
  const id = current?.id;
  useView(current);
  useEffect(() => {
    globalEventEmitter.emit(Events.ENGAGE_TICKET_SHOW, { ticketIds: all }, EMITTER);
    return () => {
      const unseen = all.filter((one) => !seen.has(one));
      if (unseen.length > 0) mark(unseen, false);
    };
  }, [all, seen]);
  useEffect(() => {
    if (!id || seen.has(id)) return;
    const timer = setTimeout(() => {
      seen.add(id);
      mark([id], true);
    }, SEEN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [id, seen]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center' },
  page: { alignItems: 'center' },
});
