import { useCallback, useEffect, useRef } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { nextFrame } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import type { HoldReason } from './data/useStableCards';
import { type LandingRequest, type LandingStrip, prepareForLanding } from './landing';

interface ListedCards {
  readonly cards: ReadonlyArray<{ readonly id: string }>;
  /** They are only what a search has found. */
  readonly isSearched: boolean;
  /** Ends the search and chooses a category that has the card. */
  readonly reveal: (cardId: string) => void;
  readonly getSight: LandingStrip['getSight'];
  readonly scrollToIndex: (index: number, isAtTop: boolean) => Promise<void>;
  /** Keeps the rows in their places. */
  readonly hold: (reason: HoldReason) => void;
  readonly release: (reason?: HoldReason) => void;
}

/** A card that was just added may still be on its way into the list. */
const ARRIVE_WITHIN_MS = 400;
/** A flight that never ends must not hold the list. */
const HOLD_MS = 1500;

async function waitUntil(isSo: () => boolean): Promise<boolean> {
  const end = clock.monotonic() + ARRIVE_WITHIN_MS;
  while (!isSo() && clock.monotonic() < end) await nextFrame();
  return isSo();
}

/** Answers screens that want a card to land in the list, and brings single cards into sight. */
export function useLanding(list: ListedCards) {
  const latest = useRef(list);
  useEffect(() => {
    latest.current = list;
  });

  const end = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(end.current), []);

  const indexOf = useCallback((cardId: string) => latest.current.cards.findIndex(({ id }) => id === cardId), []);

  const bringIntoList = useCallback(
    async (cardId: string): Promise<boolean> => {
      latest.current.release();
      if (indexOf(cardId) < 0) latest.current.reveal(cardId);
      return waitUntil(() => indexOf(cardId) >= 0);
    },
    [indexOf],
  );

  const scrollTo = useCallback(
    async (cardId: string, isAtTop = false) => {
      const index = indexOf(cardId);
      if (index >= 0) await latest.current.scrollToIndex(index, isAtTop);
    },
    [indexOf],
  );

  const land = useCallback(
    (request: LandingRequest) => {
      const strip: LandingStrip = { getSight: () => latest.current.getSight(), bringIntoList, scrollTo };
      const callback: LandingRequest['callback'] = (rect) => {
        if (rect) {
          latest.current.hold('landing');
          clearTimeout(end.current);
          end.current = setTimeout(() => latest.current.release('landing'), HOLD_MS);
        }
        request.callback(rect);
      };
      void prepareForLanding({ ...request, callback }, strip);
    },
    [bringIntoList, scrollTo],
  );
  useEventSubscription(Events.UI_CARD_LIST_PREPARE_FOR_LANDING, land, [land]);

  /** For a card that was opened from a search: when the search is over, its place in the list shows. */
  return useCallback(
    async (cardId: string) => {
      latest.current.reveal(cardId);
      if (await waitUntil(() => !latest.current.isSearched && indexOf(cardId) >= 0)) await scrollTo(cardId, true);
    },
    [indexOf, scrollTo],
  );
}
