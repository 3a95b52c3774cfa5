/**
 * Opens the widget that a link, a push or an action wants of the card, and in it the offer or the message that
 * it is about: once both are there, and once for each request. What is wanted stands in the route's parameters
 * until then, or until the person has turned to something else.
 */
import type { NavigationProp, RouteProp } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import type { WalletRoutes } from '@/cards/list/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { fetchTarget, PATIENCE_MS } from '@/links/fetchTarget';
import type { CardWish } from '@/links/navigationRequest';
import { endSplashHold } from '@/links/splashHold';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import type { BaseWidget } from '@/widgets/baseWidget';

export interface CardScreen {
  readonly navigation: NavigationProp<WalletRoutes, 'CardDetail'>;
  readonly route: RouteProp<WalletRoutes, 'CardDetail'>;
}

const NOTHING: CardWish = { widgetKey: undefined, entityId: undefined, navParam: undefined, coming: undefined };

/** `widgets` are null while none may open. Returns what lets go of the one that is still waited for. */
export function useWidgetRequests(
  { navigation, route }: CardScreen,
  widgets: readonly BaseWidget[] | null,
): () => void {
  const { cardId, widgetKey, entityId, navParam, coming } = route.params;
  const isWaiting = Boolean(widgetKey || coming);
  useEventSubscription(
    Events.WIDGET_OPEN_REQUESTED,
    ({ cardId: wanted, ...wish }) => {
      if (wanted === cardId) navigation.setParams({ ...NOTHING, ...wish });
    },
    [cardId, navigation],
  );

  const forget = useCallback(() => {
    if (isWaiting) navigation.setParams(NOTHING);
  }, [isWaiting, navigation]);
  useEffect(() => navigation.addListener('blur', forget), [navigation, forget]);

  // A pop-up would come between the card and what the person has asked for.
  useDoNotDisturb({ isReading: true, isHeld: isWaiting });

  useEffect(() => {
    if (!coming) return undefined;
    const left = new AbortController();
    void fetchTarget(coming, left.signal).then((found) => {
      if (found?.isThere) follow(coming);
      else if (found) navigation.setParams({ ...NOTHING, widgetKey: found.widget });
    });
    return () => left.abort();
  }, [coming, navigation]);

  const wanted = coming ? undefined : widgets?.find(({ key }) => key === widgetKey);
  // An empty bag, for one, has no widget: the card can be used while one may still come.
  const isMissing = isWaiting && !wanted && Boolean(widgets?.length);
  useEffect(() => {
    if (isMissing) endSplashHold();
  }, [isMissing]);
  useEffect(() => {
    if (!wanted) return;
    forget();
    wanted.setNavParam(navParam);
    void wanted.onPress(entityId);
  }, [wanted, entityId, navParam, forget]);

  // A widget that comes later would open over what the person does by then.
  useEffect(() => {
    if (!isWaiting || coming) return undefined;
    const timer = setTimeout(forget, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isWaiting, coming, forget]);
  return forget;
}

/** What has arrived may lie on another card, or in another widget than was said. */
const follow = (target: NonNullable<CardWish['coming']>): void =>
  globalEventEmitter.emit(
    Events.NAVIGATION_REQUESTED,
    { route: 'CardDetail', params: target, directNav: true },
    'useWidgetRequests',
  );
