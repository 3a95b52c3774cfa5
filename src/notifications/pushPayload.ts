/**
 * What a notification tells the app to do. The server writes it in one of three places of a message, all of which
 * come as texts, since the push services carry nothing else; the app's own notifications hold it in a fourth.
 */
import type { Asker } from '@/actions/asker';
import { getField, getText, isObject, objectsIn, type PlainObject, parseJson } from '@/core/util/objects';
import { phoneOwner } from '@/data/auth/phoneOwner';

export interface PushPayload {
  /** Records that are new, or have changed. */
  readonly fetch: ReadonlyArray<{ readonly model: string; readonly ids: readonly string[] }>;
  /** Rows as a reply brings them. */
  readonly sync?: unknown;
  readonly nav?: NotificationNav;
  readonly options: {
    /** "all", or anything else for what the wallet is drawn with. */
    readonly sync?: unknown;
    /** False: nothing is shown. */
    readonly banner?: boolean;
    readonly sound?: string;
  };
  /**
   * A command, or a chain of them under `actions`. Of a message that the phone shows by itself they do what a link may.
   * To do more it has the `id` under which the server keeps the command.
   */
  readonly action?: PlainObject;
  /** The address of a picture. */
  readonly image?: string;
  /** Who wants all that, unless it is the product. */
  readonly asker?: Asker;
}

/** Where a press leads, and what the person may have to be told of first. */
export interface NotificationNav {
  /** Such as [{card: {id}}, {offer: {id}}], or a screen's name and its parameters. */
  readonly route?: unknown;
  /** {object, param: {id, ids, cardId}} */
  readonly engage?: unknown;
  /** Who has set the notification, unless that is the product. */
  readonly asker?: unknown;
}

const MEMBERS = ['id', 'fetch', 'nav', 'options'];

const hasMember = (data: PlainObject): boolean => MEMBERS.some((name) => name in data);

const asData = (value: unknown): unknown => (typeof value === 'string' ? parseJson(value) : value);

function findPayload(data: PlainObject): unknown {
  if ('data' in data) {
    const own = asData(data.data);
    if (typeof data.data === 'string') return own;
    if (isObject(own) && 'payload' in own) return asData(own.payload);
    if (isObject(own) && hasMember(own)) return own;
  }
  if ('payload' in data) return asData(data.payload);
  return hasMember(data) ? data : asData(data.d);
}

function readFetch(value: unknown): PushPayload['fetch'] {
  return objectsIn(asData(value)).flatMap(({ model, ids }) => {
    const wanted = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string' && id !== '') : [];
    return typeof model === 'string' && wanted.length > 0 ? [{ model, ids: wanted }] : [];
  });
}

/** Undefined when the data hold none, or one that can't be read. */
export function readPayload(data: PlainObject): PushPayload | undefined {
  const found = findPayload(data);
  if (!isObject(found)) return undefined;
  const [nav, action, options] = [found.nav, found.action, found.options].map(asData);
  return {
    fetch: readFetch(found.fetch),
    sync: asData(found.sync),
    nav: isObject(nav) ? nav : undefined,
    options: {
      sync: getField(options, 'sync', 'flag') ?? getText(options, 'sync'),
      banner: getField(options, 'banner', 'flag'),
      sound: getText(options, 'sound'),
    },
    action: isObject(action) ? action : undefined,
    image: getText(found, 'image'),
  };
}

/** A message for the last person can still be on its way when the phone is somebody else's. */
export function isForAnother(data: PlainObject): boolean {
  const [addressee, owner] = [getText(data, 'personId'), phoneOwner.read()];
  return Boolean(addressee && owner) && addressee !== owner;
}

/** Each server library names it in its own way. */
const SILENT_FLAGS = ['silent', 'silentPush', 'contentAvailable', 'content-available', 'content_available'];
const isOn = (flag: unknown): boolean => /^(1|true|yes)$/i.test(String(flag ?? '').trim());

/** Shown without a sound. */
export const isQuiet = (payload: PushPayload | undefined): boolean =>
  /^(none|silent)$/i.test(payload?.options.sound ?? '');

/** Whether nobody is to be disturbed by it. */
export const isSilent = (data: PlainObject, payload?: PushPayload): boolean =>
  isQuiet(payload) ||
  payload?.options.banner === false ||
  [...SILENT_FLAGS, 'apns-content-available'].some((name) => isOn(data[name]));

/** What the person may have to be told of, and the card that it is on. */
export function readSubject({ route, engage }: NotificationNav) {
  const kind = getText(engage, 'object')?.toLowerCase() ?? '';
  const id = getText(engage, 'param.id') ?? getText(engage, 'param.ids.0');
  const onCard = getText(engage, 'param.cardId') || getText(objectsIn(route)[0], 'card.id');
  return { kind, id, cardId: onCard || (kind === 'card' ? id : undefined) };
}

/** The message that a route leads to, whose pages can be fetched ahead. */
export function findMessageId({ route }: NotificationNav): string | undefined {
  const read = (step: PlainObject) => getText(step, 'messageId') ?? getText(step.message ?? step.receipt, 'id');
  return objectsIn(route).map(read).find(Boolean);
}
