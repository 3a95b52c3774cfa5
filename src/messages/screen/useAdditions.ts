/** A page can put many things into the bag at once: the person reads one number for all of them. */
import { useCallback, useEffect, useRef } from 'react';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { getField } from '@/core/util/objects';
import { showQuantityToast } from '@/shared/ui/overlays/toasts';

const TOGETHER_MS = 150;

/** What to do with the news of each thing that came into the bag. */
export function useAdditions(): (news: unknown) => void {
  const added = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  return useCallback((news) => {
    globalEventEmitter.emit(Events.UI_TOOLBAR_SHOW, { animated: true, source: EventSource.GESTURE }, 'MessageScreen');
    if (getField(news, 'toast', 'flag') === false) return;
    added.current += getField(news, 'quantity', 'number') ?? 1;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      void showQuantityToast(added.current);
      feel('notificationSuccess', 'bag_item_added_from_message');
      added.current = 0;
    }, TOGETHER_MS);
  }, []);
}
