/** How much is in the bag that a page fills, and a word when it fills it. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useEventSubscriptions } from '@/core/events/hooks';
import { getPartyServices } from '@/core/services';
import { getField, getText } from '@/core/util/objects';
import { BAG_CHANGES, type BagService } from '@/shared/bag/bagService';
import { countBag } from '@/shared/bag/countBag';
import { showQuantityToast } from '@/shared/ui/overlays/toasts';
import { type PageBag, readPageBag } from '../bag/pageBag';

const EMITTER = 'AppletScreen';

function welcomeItem(news: unknown): void {
  const quantity = getField(news, 'itemTotalQuantity', 'number') ?? getField(news, 'quantity', 'number') ?? 1;
  if (getField(news, 'toast', 'flag') !== false) void showQuantityToast(quantity);
  feel('notificationSuccess', 'bag_item_added_from_applet');
  globalEventEmitter.emit(Events.UI_TOOLBAR_SHOW, { animated: true, source: EventSource.GESTURE }, EMITTER);
}

/**
 * Without a bag there is nothing to count. `bags` keep it where the card's own do not, and `onAdded` hears of each
 * thing that comes into it.
 */
export function useBagQuantity(
  bag: PageBag | null,
  bags?: BagService,
  onAdded: (news: unknown) => void = welcomeItem,
): number {
  const [quantity, setQuantity] = useState(0);
  const latest = useRef({ bag, bags, onAdded });
  latest.current = { bag, bags, onAdded };
  const [cardId, bagName] = [bag?.cardId, bag?.bagName];

  const count = useCallback(async () => {
    const { bag: counted, bags: keeper } = latest.current;
    if (!counted) return;
    const held = await readPageBag(keeper ?? getPartyServices().bagService, counted);
    if (latest.current.bag?.cardId === counted.cardId) setQuantity(countBag(held));
  }, []);

  useEffect(() => {
    if (cardId && bagName) void count();
  }, [cardId, bagName, count]);

  const follow = (event: string) => ({
    event,
    handler: (news: unknown) => {
      if (!cardId || getText(news, 'cardId') !== cardId || getText(news, 'bagName') !== bagName) return;
      if (event === Events.BAG_ITEM_ADDED) latest.current.onAdded(news);
      void count();
    },
  });
  useEventSubscriptions(BAG_CHANGES.map(follow), [cardId, bagName]);
  return quantity;
}
