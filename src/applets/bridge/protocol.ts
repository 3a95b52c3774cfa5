/**
 * How a brand's page and the app talk. A page posts JSON text: a request, which is answered under its
 * id, or a signal to the other pages of its card. The app calls `$orvik.onMessage` in the page.
 *
 * Pages are strangers: whatever is not one of these messages counts as nothing, and neither its size
 * nor their number may keep the app from its own work.
 */
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';

/** What the bridge answers by itself. Any other name is an action, "object.verb". */
export const AppletBridgeAction = {
  INIT: 'init',
  CONSTANTS: 'constants',
  WIDGET_DATA: 'widget.data',
  DATA_SAVE: 'data.save',
  DATA_DELETE: 'data.delete',
  BADGE_UPDATE: 'badge.update',
  WINDOW_CLOSE: 'window.close',
  WINDOW_RESIZE: 'window.resize',
  WINDOW_RELOAD: 'window.reload',
  CONTEXT_CARD: 'context.card',
  CONTEXT_CARDMASTER: 'context.cardmaster',
  CONTEXT_TIME: 'context.time',
  CONTEXT_DATE: 'context.date',
  CONTEXT_SPOT: 'context.spot',
  CONTEXT_SHIFT: 'context.shift',
  CONTEXT_BAG: 'context.bag',
  CONTEXT_CATEGORY: 'context.category',
  CONTEXT_MERCHANT: 'context.merchant',
  CONTEXT_BRAND: 'context.brand',
  CONTEXT_GENERAL: 'context.general',
  CONTEXT: 'context',
  BAG_CONFIG_ITEMS: 'bag.configitems',
  BAG_ADD_ITEMS: 'bag.additems',
  BAG_UPDATE_ITEMS: 'bag.updateitems',
  BAG_REMOVE_ITEMS: 'bag.removeitems',
  BAG_OPEN: 'bag.open',
} as const;
export type AppletBridgeAction = (typeof AppletBridgeAction)[keyof typeof AppletBridgeAction];

/** What pages are told without having asked. */
export const AppletEvents = {
  APP_PAUSE: 'app.pause',
  APP_RESUME: 'app.resume',
  NETWORK_CHANGED: 'network.changed',
  PERMISSIONS_CHANGED: 'permissions.changed',
  LOCATION_SPOT_CHANGED: 'location.spot.changed',
  LOCATION_SHIFT_CHANGED: 'location.shift.changed',
  BAG_CHANGED: 'bag.changed',
  CARD_CREATED: 'card.created',
  CARD_UPDATED: 'card.updated',
  CARD_DELETED: 'card.deleted',
  DATA_CHANGED: 'data.changed',
  SOCKET_OPEN: 'socket.open',
  SOCKET_MESSAGE: 'socket.message',
  SOCKET_ERROR: 'socket.error',
  SOCKET_CLOSE: 'socket.close',
} as const;

const CUSTOM_SIGNAL = 'applet.custom.';
/** Characters. A page that shares a picture or a document sends it as text. */
const LONGEST_MESSAGE = 6_000_000;

export interface PageRequest {
  readonly id: string;
  readonly action: string;
  readonly params: PlainObject;
}

interface PageSignal {
  readonly name: string;
  readonly data: unknown;
}

const toId = (id: unknown): string => (typeof id === 'string' || typeof id === 'number' ? String(id) : 'unknown');

export const isTooLong = (text: string): boolean => text.length > LONGEST_MESSAGE;

/** Nothing for text that is no JSON object. */
export function parsePageText(text: string): PlainObject | null {
  const message = parseJson(text);
  return isObject(message) ? message : null;
}

export function readRequest(message: PlainObject): PageRequest | null {
  const { id, type, name, action, params, data } = message;
  const asked =
    type === 'action' && typeof action === 'string'
      ? { action, params }
      : name === 'do' && isObject(data)
        ? { action: data.action, params: data.param }
        : null;
  const verb = typeof asked?.action === 'string' || typeof asked?.action === 'number' ? String(asked.action) : '';
  return verb ? { id: toId(id), action: verb, params: isObject(asked?.params) ? asked.params : {} } : null;
}

export const isSignalName = (name: unknown): name is string =>
  typeof name === 'string' && name.startsWith(CUSTOM_SIGNAL);

export const readSignal = ({ name, data }: PlainObject): PageSignal | null =>
  isSignalName(name) ? { name, data } : null;

/** JSON is script, but for two line breaks that older web views end a text at. */
const toExpression = (value: unknown): string =>
  (JSON.stringify(value) ?? 'undefined').replace(/\u2028/g, '\\u2028').replace(/\u2029/g, '\\u2029');

export const deliveryScript = (message: unknown): string =>
  `window.$orvik && window.$orvik.onMessage && window.$orvik.onMessage(${toExpression(message)}); true;`;

/** Gives the page its widget's data as `$data`, which saves and deletes itself. */
export const dataScript = (data: PlainObject): string => `(() => {
  try {
    const ask = (action, param) =>
      window.$orvik && window.$orvik.do ? window.$orvik.do(action, param) : Promise.resolve();
    const data = ${toExpression(data)};
    const hidden = (value) => ({ value, enumerable: false, writable: true, configurable: true });
    Object.defineProperties(data, {
      save: hidden(() => ask('data.save', { ...data })),
      delete: hidden(() => ask('data.delete', {})),
      add: hidden((key) => { if (key != null && !(key in data)) data[key] = undefined; }),
    });
    window.$data = data;
    window.dispatchEvent(new Event('data.changed'));
  } catch {}
})(); true;`;
