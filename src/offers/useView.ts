import { useEffect, useRef } from 'react';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Offer } from '@/data/records/offers/offer';

/** Tells once that the person looks at it, however often it changes meanwhile. */
export function useView(offer: Offer | undefined): void {
  const seen = useRef<string | undefined>(undefined);
  useEffect(() => {
    if (!offer || seen.current === offer.id) return;
    seen.current = offer.id;
    emitSystemEvent(Events.OFFER_VIEW, { id: offer.id, cardId: offer.cardId, first: !offer.when?.viewed });
  }, [offer]);
}
