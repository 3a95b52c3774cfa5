/**
 * Opens the widget that a link, a push or an action wants of the card, and in it the offer or the message that
 * it is about: once both are there, and once for each request. What is wanted stands in the route's parameters
 * until then, or until the person has turned to something else.
 */
import type { NavigationProp, RouteProp } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent } from 'react';
import type { WalletRoutes } from '@/cards/list/routes';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useRealm } from '@/data/hooks/live';
import { useRecord } from '@/data/hooks/recordHooks';
import { isRecordKind, RECORDS_OF } from '@/links/heldCards';
import { endSplashHold } from '@/links/splashHold';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import type { BaseWidget } from '@/widgets/baseWidget';

export interface CardScreen {
  readonly navigation: NavigationProp<WalletRoutes, 'CardDetail'>;
  readonly route: RouteProp<WalletRoutes, 'CardDetail'>;
}

/** What has not arrived by then is hardly coming: what lies next to it opens. */
const PATIENCE_MS = 8000;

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

  // A pop-up would come between the card and what the person has asked for.
  useDoNotDisturb({ isReading: true, isHeld: isWaiting });

  // Brands name their widgets as they like, and others know only the kind.
  const wanted = isWaiting
    ? (widgets?.find(({ key }) => key === widgetKey) ?? widgets?.find(({ kind }) => kind === (widgetKind ?? widgetKey)))
    : undefined;
  // An empty bag, for one, has no widget: the card can be used while one may still come.
  const isMissing = isWaiting && !wanted && Boolean(widgets?.length);
  useEffect(() => {
    if (isMissing) endSplashHold();
  }, [isMissing]);
  const isRecord = isRecordKind(wanted?.kind);
  const type = isRecord ? RECORDS_OF[wanted.kind] : 'Offer';
  const record = useRecord<{ readonly deletedAt: Date | null }>(type, isRecord ? entityId : null);
  const isThere = wanted && (!entityId || !isRecord || record !== null);
  // Of what was deleted, the others of its kind are next to it.
  const target = record?.deletedAt ? undefined : entityId;

  useEffect(() => {
    if (!isThere) return;
    forget();
    void wanted.onPress(target);
  }, [isThere, wanted, target, forget]);

  const giveUp = useEffectEvent(() => {
    forget();
    void wanted?.onPress();
  });
  const database = useRealm();
  const isVain = wanted !== undefined && !isThere && !NetworkMonitor.isNetworkAvailable();
  useEffect(() => {
    if (isVain) giveUp();
  }, [isVain]);
  useEventSubscription(
    Events.SYNC_FETCH_COMPLETED,
    ({ ids }) => {
      const isAnswered = isRecord && entityId && ids.includes(entityId);
      if (isAnswered && !database.objectForPrimaryKey(type, entityId)) giveUp();
    },
    [entityId, type, isRecord, database],
  );
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(giveUp, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);
  return forget;
}
