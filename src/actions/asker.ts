/**
 * Who wants an action to run, which limits what it may do. Without a word about that it is the product
 * itself: the app, a push, what the server has left here.
 *
 * It holds for everything that the action brings along or starts, now or later: the steps of a chain, the
 * buttons of a dialog, what a code or a link stands for, what waits for a card or is tried again. On that way
 * it only ever gets stricter. Texts from outside can claim what they like: each member takes rights away.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { ActionContext } from './types';

/** The last one may do the most. */
const OPEN = ['link', 'notification', 'code'] as const;

/** As a record or a command says it. */
export const readOpen = (value: unknown): Asker['open'] => OPEN.find((way) => way === value);

export interface Asker {
  /** Anybody can have written what it came in: a code that the person has just scanned, a notification, or else a link. */
  readonly open?: (typeof OPEN)[number];
  /** The card program whose page asks; empty for a page of none. */
  readonly page?: string;
  /** Has waited for a card or for the network: the person may be somewhere else by now. */
  readonly isKept?: true;
  /** A link or a notification has led there. Whoever has written it, that says nothing about where the person is. */
  readonly isLed?: true;
}

/**
 * The person has just read a code with the app's own scanner whose action the server has, too: that is the product's
 * word. It is known by being this very object, so nothing that comes as text can claim it, and a copy that waits
 * somewhere has lost it.
 */
export const SCANNED_WORD: Asker = Object.freeze({});

/** The product's word, for which somebody else may have chosen the person and the moment. */
export const LED_WORD: Asker = Object.freeze({ isLed: true });

/** The person stands before the code. */
export const isScanned = (asker: Asker): boolean =>
  asker === SCANNED_WORD || (asker.open === 'code' && !asker.isKept && asker.page === undefined);

/** Anybody but the product. */
export const isOutsider = ({ open, page }: Asker = {}): boolean =>
  open !== undefined || (page !== undefined && !isOrvikID(page));

/** Neither the product nor a brand stands for it: what it shows could pretend to be anybody's. */
export const isAnybodys = ({ open, page }: Asker = {}): boolean => open !== undefined || page === '';

/** As the app's browser wants to know it. */
export const namedBy = (asker: Asker | undefined): 'brand' | 'anybody' | undefined =>
  isAnybodys(asker) ? 'anybody' : isOutsider(asker) ? 'brand' : undefined;

/** What a brand has left for later, as behind a button, and a link hasn't led to. */
export const isKeptByBrand = ({ page, isKept, open }: Asker = {}): boolean => Boolean(page && isKept && !open);

/** The person looks at the brand's page that asks, which shows them what it is about. */
export const isOnPage = ({ page, open, isKept }: Asker = {}): boolean => page !== undefined && !open && !isKept;

/** Held to both. */
export function within(outer: Asker = {}, inner: Asker = {}): Asker | undefined {
  const both = [outer, inner];
  if (both.includes(SCANNED_WORD) && both.every((asker) => Object.keys(asker).length === 0)) return SCANNED_WORD;
  const open = OPEN.find((way) => both.some((asker) => asker.open === way));
  const page = outer.page ?? inner.page;
  const isKept = outer.isKept ?? inner.isKept;
  const isLed = outer.isLed ?? inner.isLed;
  if (!open && page === undefined && !isKept && !isLed) return undefined;
  return {
    ...(open && { open }),
    ...(page !== undefined && { page }),
    ...(isKept && { isKept }),
    ...(isLed && { isLed }),
  };
}

/** As a command brings it. Runs that earlier versions have kept say it in members of the context itself. */
export function readAsker({ asker, unsigned, pageMasterId, wasKept }: PlainObject): Asker | undefined {
  if (asker === SCANNED_WORD) return SCANNED_WORD;
  const { open, page = pageMasterId, isKept = wasKept, isLed } = isObject(asker) ? asker : {};
  const isOpen = unsigned === true || open !== undefined;
  return within({
    ...(isOpen && { open: readOpen(open) ?? 'link' }),
    ...(typeof page === 'string' && { page }),
    ...(isKept === true && { isKept }),
    ...(isLed === true && { isLed }),
  });
}

const contextOf = ({ context }: PlainObject): PlainObject => (isObject(context) ? context : {});

export function askedBy(asker: Asker | undefined, command: PlainObject): PlainObject {
  if (!asker) return command;
  const context = contextOf(command);
  return { ...command, context: { ...context, asker: within(asker, readAsker(context)) } };
}

/** A command stands where the one stands that brings it, as far as it says nothing else. */
export const placedBy = (place: ActionContext | undefined, command: PlainObject): PlainObject =>
  place ? askedBy(place.asker, { ...command, context: { ...place, ...contextOf(command) } }) : command;

const isCommand = ({ object, action }: PlainObject): boolean => typeof object === 'string' && action !== undefined;

/** Any data with the commands that lie in them, at whatever depth and under whatever name. They run later. */
export function markCommands(asker: Asker | undefined, value: unknown): unknown {
  if (!asker || asker === SCANNED_WORD) return value;
  if (Array.isArray(value)) return value.map((item) => markCommands(asker, item));
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [name, markCommands(asker, member)]);
  const marked: PlainObject = Object.fromEntries(members);
  return isCommand(marked) ? askedBy(asker, marked) : marked;
}
