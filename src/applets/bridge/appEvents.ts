/** What happens in the app while a page is open, in the page's words. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText } from '@/core/util/objects';
import { BAG_CHANGES, bringsBags } from '@/shared/bag/bagService';
import { readBag, readShift, readSpot } from './contextActions';
import type { PageScope } from './pageScope';
import { AppletEvents, isSignalName } from './protocol';

const AS_IT_IS = {
  [Events.APP_PAUSE]: AppletEvents.APP_PAUSE,
  [Events.APP_RESUME]: AppletEvents.APP_RESUME,
  [Events.NETWORK_CHANGED]: AppletEvents.NETWORK_CHANGED,
  [Events.PERMISSION_UPDATED]: AppletEvents.PERMISSIONS_CHANGED,
};
const OF_CARDS = {
  [Events.CARD_CREATED]: AppletEvents.CARD_CREATED,
  [Events.CARD_UPDATED]: AppletEvents.CARD_UPDATED,
  [Events.CARD_DELETED]: AppletEvents.CARD_DELETED,
};
const OF_SOCKETS = {
  [Events.SOCKET_OPEN]: AppletEvents.SOCKET_OPEN,
  [Events.SOCKET_MESSAGE]: AppletEvents.SOCKET_MESSAGE,
  [Events.SOCKET_ERROR]: AppletEvents.SOCKET_ERROR,
  [Events.SOCKET_CLOSE]: AppletEvents.SOCKET_CLOSE,
};
const SPOT_CHANGES = [
  Events.LOCATION_SPOT_ENTERED,
  Events.LOCATION_SPOT_EXITED,
  Events.LOCATION_SPOT_CHECK_IN,
  Events.LOCATION_SPOT_CHECK_OUT,
  Events.LOCATION_SPOT_EXPIRED,
];
const SHIFT_CHANGES = [Events.CARD_CLOCK_IN, Events.CARD_CLOCK_OUT];

export const toBridgeId = (id: string): string => `appbridge-${id}`;

export async function tellOfBag(scope: PageScope): Promise<void> {
  if (scope.hasBag) scope.tell(AppletEvents.BAG_CHANGED, { bag: await readBag(scope) });
}

/** The scope is asked for at each event, since it changes with the page's situation. */
export function followAppEvents(bus: EventBus, scopeOf: () => PageScope, refresh: () => Promise<void>): () => void {
  const releases: Array<() => void> = [];
  const follow = (events: readonly string[], handler: (data: unknown) => unknown): void => {
    for (const event of events) releases.push(bus.on<string>(event, (data: unknown) => handler(data), 'AppBridge'));
  };
  const relay = (names: Readonly<Record<string, string>>, isMeant: (data: unknown) => boolean): void => {
    for (const [event, name] of Object.entries(names)) {
      follow([event], (data) => isMeant(data) && scopeOf().tell(name, data));
    }
  };
  const cardId = () => scopeOf().context?.cardId;

  relay(AS_IT_IS, () => true);
  relay(OF_CARDS, (data) => (getText(data, 'cardId') || getText(data, 'id')) === cardId());
  // What others have opened is between them and their server.
  relay(OF_SOCKETS, (data) => getText(data, 'socketSource') === scopeOf().instanceId);
  follow(SPOT_CHANGES, async () => {
    await refresh();
    scopeOf().tell(AppletEvents.LOCATION_SPOT_CHANGED, { spot: readSpot(scopeOf()) });
  });
  follow(SHIFT_CHANGES, async () => {
    await refresh();
    scopeOf().tell(AppletEvents.LOCATION_SHIFT_CHANGED, { shift: readShift(scopeOf()) });
  });
  follow(BAG_CHANGES, () => tellOfBag(scopeOf()));
  follow([Events.SYNC_MODEL_COMPLETED], (data) => bringsBags(data) && tellOfBag(scopeOf()));
  follow([Events.APPLET_CUSTOM], (signal) => {
    const isFor = (member: string, own: string | undefined) => [undefined, own].includes(getText(signal, member));
    const name = getText(signal, 'name');
    if (!isSignalName(name) || !isFor('cardId', cardId()) || !isFor('widgetId', scopeOf().widgetId)) return;
    scopeOf().tell(name, (signal as { readonly data?: unknown }).data ?? {});
  });
  return () => {
    for (const release of releases) release();
  };
}
