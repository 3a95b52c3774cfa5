/** Tickets over the whole screen, at the door for one: each can be let in from here. */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import type { Offer } from '@/data/records/offers/offer';
import { TicketCard } from '@/offers/TicketCard';
import { useShownOffers } from '@/offers/useShownOffers';
import { useTicketEta } from '@/offers/useVenue';
import { useView } from '@/offers/useView';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useCarouselLayout } from '@/shared/ui/motion/useCarouselLayout';
import { PageDots } from '@/shared/ui/pager/PageDots';
import { Pager, type PagerHandle } from '@/shared/ui/pager/Pager';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';

const EMITTER = 'EngageTicketCarousel';
/** Who stays so long has looked at it. */
const SEEN_AFTER_MS = 500;
const CONTEXT = { source: 'engagement-ticket' };
const log = logger(EMITTER);

interface EngageTicketCarouselProps {
  readonly offerIds: readonly string[];
  /** The first to be seen. */
  readonly initialIndex?: number;
  /** Comes from the modal. */
  readonly onClose: () => void;
}

export function EngageTicketCarousel({ offerIds, initialIndex = 0, onClose }: EngageTicketCarouselProps) {
  const { t } = useTranslation();
  const { width } = useWindowSize();
  const { cardWidth, cardHeight, parallaxOffset } = useCarouselLayout();
  const shown = useShownOffers({ ids: offerIds });
  const tickets = offerIds.flatMap((id) => shown.find((ticket) => ticket.id === id) ?? []);
  const [index, setIndex] = useState(() => (tickets[initialIndex] ? initialIndex : 0));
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
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header kind="over" onLeave={onClose} containerStyle={styles.clear} />
      </View>
      <Pager
        ref={pager}
        items={tickets}
        keyOf={({ id }) => id}
        firstIndex={index}
        renderItem={(ticket, place) => (
          <View {...unreachable(place !== index)} style={styles.page}>
            <TicketCard
              ticket={ticket}
              width={cardWidth}
              height={cardHeight}
              isActive={place === index}
              eta={place === index ? eta : null}
              onBusy={setBusy}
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
        name={t('widgets.ticket_other')}
        color="#FFFFFF"
        onTurn={(place) => {
          if (!isBusy) pager.current?.scrollTo(place);
        }}
      />
    </View>
  );
}

/** Whoever gave it learns that the person has it. What they have not looked at is still news another time. */
function useMarks(offerIds: readonly string[], current: Offer | undefined): void {
  const [all] = useState(offerIds);
  const [marked] = useState(() => new Set<string>());
  const isTold = useRef(false);
  const { id, cardId, when } = current ?? {};
  const isNews = !when?.notified;
  useView(current);
  useEffect(() => {
    if (!id || isTold.current) return;
    isTold.current = true;
    globalEventEmitter.emit(Events.ENGAGE_TICKET_SHOW, { ticketIds: all, cardId }, EMITTER);
  }, [all, id, cardId]);
  useEffect(() => {
    if (!id || !isNews || marked.has(id)) return;
    const timer = setTimeout(() => {
      // A sign-out may be under way.
      if (!hasPartyServices()) return;
      marked.add(id);
      getPartyServices()
        .offerService.markOffersAsNotified([id], new Date(), true, CONTEXT)
        .catch((cause: unknown) => {
          marked.delete(id);
          log.warn('Failed to mark ticket as notified', { id }, cause);
        });
    }, SEEN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [id, isNews, marked]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center' },
  page: { alignItems: 'center' },
  clear: { backgroundColor: 'transparent' },
});
