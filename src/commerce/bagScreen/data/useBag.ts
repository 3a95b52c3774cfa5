/** The bag on screen, by the rules that hold now, as long as somebody looks at it. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import { debounce, oneAtATime } from '@/core/util/timing';
import { useBuilt } from '@/core/util/useBuilt';
import { useIsGone } from '@/core/util/useIsGone';
import { BAG_CHANGES, bringsBags } from '@/shared/bag/bagService';
import { Bag } from '../../bag';
import type { BagItem } from '../../bagRecord';
import type { BagService } from '../../bagService';
import { findShortages, markShortages, mostOf } from './availability';
import { BagEditor, type RemovedItem, type Wanted } from './bagEditor';

const log = logger('useBagData');
const AFTER_LAST_CHANGE_MS = 300;

export interface BagOnScreen {
  readonly bags: BagService;
  readonly cardId: string;
  readonly bagName: string;
  readonly initialBag?: PlainObject;
  readonly guest?: boolean;
}

interface Loaded {
  /** Null when there is none. */
  readonly bag: Bag | null;
  readonly isLoading: boolean;
  readonly error?: string;
}

function firstOf({ initialBag }: BagOnScreen): Loaded {
  try {
    return initialBag ? { bag: new Bag(initialBag), isLoading: false } : { bag: null, isLoading: true };
  } catch (cause) {
    log.warn('failed to parse initialBagData', {}, cause);
    return { bag: null, isLoading: true };
  }
}

export function useBag(given: BagOnScreen) {
  const { bags, cardId, bagName, guest } = given;
  const [loaded, setLoaded] = useState(() => firstOf(given));
  const [wanted, setWanted] = useState<Wanted>(new Map());
  const [removed, setRemoved] = useState<RemovedItem>();
  const [upsell, setUpsell] = useState<unknown>(null);
  const isGone = useIsGone();
  const latest = useRef<Bag | null>(null);

  const refresh = useBuilt([bags, cardId, bagName, guest], () =>
    oneAtATime(async () => {
      if (isGone()) return;
      try {
        const bag = await bags.refresh(cardId, bagName, 'useBagData.loadBag', { guest });
        latest.current = bag;
        if (!isGone()) setLoaded({ bag, isLoading: false });
        // Nobody has to wait for what could be earned.
        void bags.calculateUpsellOpportunity(cardId, bagName, bag ?? undefined).then(
          (next) => !isGone() && setUpsell(next),
          (cause: unknown) => log.warn('background reward calculation failed', { cardId }, cause),
        );
      } catch (cause) {
        log.warn('load error', { cardId, bagName }, cause);
        const error = messageOr(cause, translate('bag.loadingError'));
        if (!isGone()) setLoaded(({ bag }) => ({ bag, isLoading: false, error }));
      }
    }),
  );
  const editor = useBuilt(
    [bags, cardId, bagName, refresh],
    () =>
      new BagEditor(bags, cardId, bagName, {
        refresh,
        onWanted: (next) => !isGone() && setWanted(next),
        onRemoved: (next) => !isGone() && setRemoved(next),
      }),
  );

  useEffect(() => {
    // By the rules of the bag, so after them; what has changed comes as an event.
    void refresh()
      .then(() => bags.refreshProducts(cardId, bagName))
      .catch((cause: unknown) => log.warn('A bag keeps what it knew of its products', { cardId, bagName }, cause));
    bags.observeBag(cardId, bagName);
    return () => bags.unobserveBag(cardId, bagName);
  }, [refresh, bags, cardId, bagName]);

  const reload = useBuilt([refresh], () => debounce(() => void refresh(), AFTER_LAST_CHANGE_MS));
  useEffect(() => reload.cancel, [reload]);
  const follow = (event: object) => {
    if (getText(event, 'cardId') === cardId && getText(event, 'bagName') === bagName) reload();
  };
  useEventSubscriptions(
    [
      ...BAG_CHANGES.map((event) => ({ event, handler: follow })),
      { event: Events.SYNC_MODEL_COMPLETED, handler: (event: object) => bringsBags(event) && reload() },
      // Its own may have been open.
      { event: Events.PAYMENT_RECOVERY_COMPLETED, handler: reload },
    ],
    [cardId, bagName, reload],
  );

  const { bag } = loaded;
  const shortages = useMemo(() => (bag ? findShortages(bag) : new Map()), [bag]);
  /** A line that nothing has changed about is the same object, and isn't drawn again. */
  const drawn = useRef(new WeakMap<BagItem, BagItem>()).current;
  const items = useMemo(
    () =>
      (bag?.items ?? []).map((item) => {
        const marked = shortages.size > 0 ? markShortages(item, shortages) : item;
        const quantity = wanted.get(item.id);
        if (quantity === undefined || quantity === marked.quantity) return marked;
        const known = drawn.get(item);
        const next = known?.quantity === quantity ? known : { ...marked, quantity };
        drawn.set(item, next);
        return next;
      }),
    [bag, shortages, wanted, drawn],
  );
  return {
    ...loaded,
    items,
    /** What the person has taken out last, and can have back. */
    removed,
    upsell,
    refresh,
    /** As it is now. */
    reread: async () => {
      await refresh();
      return latest.current;
    },
    editor,
    hasShortages: shortages.size > 0,
    mostOf: (item: BagItem) => (bag ? mostOf(bag, item) : undefined),
  };
}
