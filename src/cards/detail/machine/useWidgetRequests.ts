/**
 * Opens the widget that a link, a push or an action wants of the card: once it is there, however late, and
 * once for each request. What is wanted stands in the route's parameters until then, or until the person has
 * turned to something else.
 */
import type { NavigationProp, RouteProp } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import type { WalletRoutes } from '@/cards/list/routes';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import type { BaseWidget } from '@/widgets/baseWidget';

export interface CardScreen {
  readonly navigation: NavigationProp<WalletRoutes, 'CardDetail'>;
  readonly route: RouteProp<WalletRoutes, 'CardDetail'>;
}

const NOTHING = { widgetKey: undefined, widgetKind: undefined, entityId: undefined } as const;

/** `widgets` are null while none may open. Returns what lets go of the one that is still waited for. */
export function useWidgetRequests(
  { navigation, route }: CardScreen,
  widgets: readonly BaseWidget[] | null,
): () => void {
  const { cardId, widgetKey, widgetKind, entityId } = route.params;
  const isWaiting = Boolean(widgetKey || widgetKind);
  useEventSubscription(
    Events.WIDGET_OPEN_REQUESTED,
    (request) => {
      const { widgetKey: key, widgetKind: kind, entityId: entity } = request;
      if (request.cardId === cardId) navigation.setParams({ widgetKey: key, widgetKind: kind, entityId: entity });
    },
    [cardId, navigation],
  );

  const forget = useCallback(() => {
    if (isWaiting) navigation.setParams(NOTHING);
  }, [isWaiting, navigation]);
  useEffect(() => navigation.addListener('blur', forget), [navigation, forget]);

  useEffect(() => {
    if (!isWaiting) return;
    const wanted = widgets?.find(({ key, kind }) => (widgetKey ? key === widgetKey : kind === widgetKind));
    if (!wanted) return;
    forget();
    void wanted.onPress(entityId);
  }, [isWaiting, widgets, widgetKey, widgetKind, entityId, forget]);
  return forget;
}
