/** What people see of the feed: it counts once, its films play, and what comes next is prepared. */
import { useEffect, useRef, useState } from 'react';
import type { ViewToken } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Message } from '@/data/records/message';
import { messageHTMLCache } from '@/messages/pageCache';
import { preloadPictures } from '@/messages/preloadPictures';
import type { Stored } from '@/platform/database/types';

const EMITTER = 'DiscoverScreen';
const FIRST_PICTURES = 6;
const FIRST_PAGES = 3;
const AHEAD = 3;
const STEP_MS = 100;
const HALF = { itemVisiblePercentThreshold: 50 };

type FeedMessage = Stored<Message>;

const preparePage = (message: FeedMessage | undefined): void => {
  if (message?.isValid() && message.body?.html) void messageHTMLCache.prefetchBody(message);
};

export function useFeedSight(messages: readonly FeedMessage[]) {
  const [visible, setVisible] = useState<ReadonlySet<string>>(new Set());
  const latest = useRef(messages);
  latest.current = messages;

  useEffect(() => {
    preloadPictures(messages.slice(0, FIRST_PICTURES), 'high');
    const timers = messages
      .slice(0, FIRST_PAGES)
      .map((message, turn) => setTimeout(() => preparePage(message), turn * STEP_MS));
    return () => {
      for (const timer of timers) clearTimeout(timer);
    };
  }, [messages]);

  // The list takes its rules once and for all.
  const [rules] = useState(() => {
    const seen = new Set<string>();
    let last = -1;
    const look = ({ viewableItems }: { readonly viewableItems: ReadonlyArray<ViewToken<FeedMessage>> }) => {
      setVisible(new Set(viewableItems.map(({ key }) => key)));
      for (const { key: messageId, item } of viewableItems) {
        preparePage(item);
        if (seen.has(messageId)) continue;
        seen.add(messageId);
        const impression = { messageId, sectionId: 'feed', position: 0, at: new Date() };
        globalEventEmitter.emit(Events.DISCOVER_IMPRESSION, impression, EMITTER);
      }
      const index = viewableItems.at(-1)?.index ?? last;
      if (index === last) return;
      last = index;
      const next = latest.current.slice(index + 1, index + 1 + AHEAD);
      next.forEach(preparePage);
      preloadPictures(next);
    };
    return [{ viewabilityConfig: HALF, onViewableItemsChanged: look }];
  });
  return { visible, rules };
}
