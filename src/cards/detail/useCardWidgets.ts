/**
 * The widgets of the card on screen, kept in step with the card, its program and where the person is.
 * What only one widget shows, such as a count, that widget follows itself.
 */
import { useCallback, useEffect, useMemo, useReducer, useRef, useState } from 'react';
import { buildAppletContext, clearAppletContextCache } from '@/applets/appletContext';
import { Events } from '@/core/events/catalogue';
import { type EventSubscription, useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { isError } from '@/core/util/objects';
import { type Debounced, debounce, oneAtATime } from '@/core/util/timing';
import { useBuilt } from '@/core/util/useBuilt';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import type { BaseWidget } from '@/widgets/baseWidget';
import { useMissingStores } from './useMissingStores';

const log = logger('useCardWidgets');
/** A synchronisation or a check-in tells of itself several times over. */
const SETTLE_MS = 50;

const WHEREABOUTS = [
  Events.LOCATION_SPOT_CHECK_IN,
  Events.LOCATION_SPOT_CHECK_OUT,
  Events.LOCATION_SPOT_EXPIRED,
  Events.CARD_CLOCK_IN,
  Events.CARD_CLOCK_OUT,
  Events.WIDGET_CHECKIN,
  Events.WIDGET_CHECKOUT,
  Events.PLACE_CREATED,
  Events.PLACE_DELETED,
  Events.PLACELIST_CREATED,
  Events.PLACELIST_UPDATED,
] as const;

export interface CardWidgetGroups {
  /** For the grid under the card. */
  readonly topWidgets: readonly BaseWidget[];
  /** For the toolbar. */
  readonly bottomWidgets: readonly BaseWidget[];
  /** Also those that hide themselves. */
  readonly allWidgets: readonly BaseWidget[];
  readonly isLoading: boolean;
  /** Why they did not load, and a way to try again. */
  readonly error: string | null;
  readonly retry?: () => void;
}

/** Equal orders keep the order in which the program lists them. */
export function splitWidgets(widgets: readonly BaseWidget[]) {
  const shown = widgets.filter(({ visible }) => visible).sort((one, other) => one.order - other.order);
  return {
    topWidgets: shown.filter(({ order }) => order >= 0),
    bottomWidgets: shown.filter(({ order }) => order < 0),
  };
}

/** Changes with all that decides which widgets there are, and what they are like; most changes of a card don't. */
const fingerprintOf = (card: Stored<Card> | null, master: Stored<CardMaster> | null): string | null =>
  card && master ? JSON.stringify([card.flow?.at, card.formData, card.widgets, master.widgets]) : null;

interface Loaded {
  readonly widgets: readonly BaseWidget[];
  readonly isLoading: boolean;
  readonly error: string | null;
}
const LOADING: Loaded = { widgets: [], isLoading: true, error: null };

export function useCardWidgets(card: Stored<Card> | null, cardMaster: Stored<CardMaster> | null): CardWidgetGroups {
  const [{ widgets, isLoading, error }, setLoaded] = useState(LOADING);
  const [regroups, regroup] = useReducer((count: number) => count + 1, 0);
  const [refresher, setRefresher] = useState<Debounced<[]> | null>(null);
  const cardId = card?.id;
  const fingerprint = useMemo(() => fingerprintOf(card, cardMaster), [card, cardMaster]);
  useMissingStores(cardId, cardMaster);

  const masterId = cardMaster?.id;
  useEffect(() => {
    if (!cardId || !masterId) return undefined;
    const services = getPartyServices();
    let isShown = true;
    // Of two at once, the one that began before a check-in could end last.
    const load = oneAtATime(async () => {
      try {
        const context = await buildAppletContext(cardId, { fresh: true });
        if (!isShown) return;
        const found = context ? await services.widgetService.getWidgetsForCard(cardId, context) : [];
        if (isShown) setLoaded({ widgets: found, isLoading: false, error: null });
      } catch (cause) {
        log.warn('The widgets of a card did not load', { cardId }, cause);
        const reason = isError(cause) ? cause.message : 'Failed to load widgets';
        if (isShown) setLoaded((before) => ({ ...before, isLoading: false, error: reason }));
      }
    });
    void load();
    const refresh = debounce(() => void load(), SETTLE_MS);
    setRefresher(() => refresh);
    return () => {
      isShown = false;
      refresh.cancel();
      setLoaded(LOADING);
      clearAppletContextCache(cardId);
      services.widgetService.destroyWidgetsForCard(cardId);
    };
  }, [cardId, masterId]);

  const seen = useRef(fingerprint);
  useEffect(() => {
    if (seen.current && seen.current !== fingerprint) refresher?.();
    seen.current = fingerprint;
  }, [fingerprint, refresher]);
  const followers: EventSubscription[] = WHEREABOUTS.map((event) => ({ event, handler: () => refresher?.() }));
  useEventSubscriptions(
    [
      ...followers,
      {
        event: Events.WIDGET_VISIBILITY_CHANGED,
        handler: (change: { readonly cardId: string }) => change.cardId === cardId && regroup(),
      },
    ],
    [refresher, cardId],
  );

  // Widgets show and hide themselves without becoming others.
  const groups = useBuilt([widgets, regroups], () => splitWidgets(widgets));
  const retry = useCallback(() => {
    setLoaded(LOADING);
    refresher?.();
  }, [refresher]);
  return { ...groups, allWidgets: widgets, isLoading, error, retry: error === null ? undefined : retry };
}
