/** The search over the wallet: who opens and closes it, and what makes room for it. */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { CARD_UI_THRESHOLDS } from '@/cards/categories/categories';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';

export function useListSearch() {
  /** Null while nobody searches. */
  const [text, setText] = useState<string | null>(null);
  const isSearching = text !== null;

  const open = useCallback(() => setText((before) => before ?? ''), []);
  const close = useCallback(() => setText(null), []);
  const closeEmpty = useCallback(() => setText((before) => before || null), []);
  useEventSubscriptions([
    { event: Events.UI_TABBAR_OPEN_SEARCH, handler: open },
    { event: Events.UI_CARD_LIST_OPEN_SEARCH, handler: open },
    { event: Events.UI_CARD_LIST_HIDE_SEARCH, handler: closeEmpty },
  ]);
  useScreenBackHandler({ enabled: isSearching, onBack: close });

  useFocusEffect(
    useCallback(() => {
      if (!isSearching) return;
      tabBarRegistry.suppress('search');
      return () => tabBarRegistry.unsuppress('search');
    }, [isSearching]),
  );

  return { text, setText, isSearching, close, closeEmpty };
}

/** Offers the search beside the tab bar to whoever has many cards. */
export function useSearchPill(cardCount: number): void {
  const isOffered = cardCount >= CARD_UI_THRESHOLDS.SEARCH_ENABLED;
  useFocusEffect(
    useCallback(() => {
      tabBarRegistry.setSearchPillActive(isOffered);
      return () => tabBarRegistry.setSearchPillActive(false);
    }, [isOffered]),
  );
}
