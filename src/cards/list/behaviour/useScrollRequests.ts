import { type RefObject, useCallback, useEffect, useRef } from 'react';
import type { FlatList } from 'react-native';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { clock } from '@/platform/clock';

interface ScrollRequest {
  readonly cardId: string;
  /** 0 is the top of the list, 0.5 its middle. */
  readonly viewPosition?: number;
  readonly animated?: boolean;
  /** Brings the list's bars back when the card stands in its place already. */
  readonly restoreChrome?: boolean;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_CARD_LIST_SCROLL_TO_CARD]: ScrollRequest;
  }
}

const JUST_NOW_MS = 1500;

interface ScrolledList {
  readonly list: RefObject<FlatList | null>;
  readonly cards: ReadonlyArray<{ readonly id: string }>;
  readonly showBars: () => void;
}

/** Scrolls to the card that somebody asks for. Answers what to call when one has landed: it is in sight already. */
export function useScrollRequests(given: ScrolledList): (cardId: string) => void {
  const latest = useRef(given);
  useEffect(() => {
    latest.current = given;
  });
  const landed = useRef<{ readonly cardId: string; readonly at: number }>(undefined);
  useEventSubscription(Events.UI_CARD_LIST_SCROLL_TO_CARD, (request) => {
    const { cardId, viewPosition = 0.5, animated = false, restoreChrome = false } = request;
    const { list, cards, showBars } = latest.current;
    const last = landed.current;
    if (last?.cardId === cardId && clock.monotonic() - last.at < JUST_NOW_MS) {
      landed.current = undefined;
      if (restoreChrome) showBars();
      return;
    }
    const index = cards.findIndex(({ id }) => id === cardId);
    if (index >= 0) list.current?.scrollToIndex({ index, viewPosition, animated });
  });
  return useCallback((cardId) => {
    landed.current = { cardId, at: clock.monotonic() };
  }, []);
}
