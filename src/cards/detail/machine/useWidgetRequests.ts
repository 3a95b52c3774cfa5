/**
 * Opens the widget that a link, a push or an action wants of the card: once it is there, and once for each
 * request. What is wanted stands in the route's parameters until then.
 */
import type { NavigationProp, RouteProp } from '@react-navigation/native';
import { useEffect } from 'react';
import type { WalletRoutes } from '@/cards/list/routes';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import type { BaseWidget } from '@/widgets/baseWidget';

export interface CardScreen {
  readonly navigation: NavigationProp<WalletRoutes, 'CardDetail'>;
  readonly route: RouteProp<WalletRoutes, 'CardDetail'>;
}

const NOTHING = { widgetKey: undefined, widgetKind: undefined, entityId: undefined } as const;

/** `widgets` are null while they load, or the card is still on its way. */
export function useWidgetRequests({ navigation, route }: CardScreen, widgets: readonly BaseWidget[] | null): void {
  const { cardId, widgetKey, widgetKind, entityId } = route.params;
  useEventSubscription(
    Events.WIDGET_OPEN_REQUESTED,
    (request) => {
      const { widgetKey: key, widgetKind: kind, entityId: entity } = request;
      if (request.cardId === cardId) navigation.setParams({ widgetKey: key, widgetKind: kind, entityId: entity });
    },
    [cardId, navigation],
  );

  useEffect(() => {
    if (!widgets || !(widgetKey || widgetKind)) return;
    navigation.setParams(NOTHING);
    const wanted = widgets.find(({ key, kind }) => (widgetKey ? key === widgetKey : kind === widgetKind));
    void wanted?.onPress(entityId);
  }, [widgets, widgetKey, widgetKind, entityId, navigation]);
}
