import { useCallback, useEffect, useRef } from 'react';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Offer } from '@/data/records/offers/offer';
import type { Stored } from '@/platform/database/types';

/** For so long nobody has turned the page: the marks that follow would make it stumble. */
const AT_REST_MS = 1000;

type Seen = Offer & Partial<Pick<Stored<Offer>, 'isValid'>>;

/**
 * Tells once that the person looks at it, however often it changes meanwhile. What they only pass doesn't
 * count, but what they leave the screen with does.
 */
export function useView(offer: Seen | undefined): void {
  const seen = useRef<string | undefined>(undefined);
  const latest = useRef(offer);
  useEffect(() => {
    latest.current = offer;
  });
  const look = useCallback(() => {
    const { current } = latest;
    if (!current || current.isValid?.() === false || seen.current === current.id) return;
    const { id, cardId, when } = current;
    seen.current = id;
    emitSystemEvent(Events.OFFER_VIEW, { id, cardId, first: !when?.viewed });
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each one gets its time
  useEffect(() => {
    const timer = setTimeout(look, AT_REST_MS);
    return () => clearTimeout(timer);
  }, [offer?.id, look]);
  useEffect(() => look, [look]);
}
