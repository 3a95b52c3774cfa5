/**
 * Where an action comes from, as far as that limits it. The limit holds for everything that the action
 * brings along or starts, now or later: the steps of a chain, the buttons of a dialog, what waits for a
 * card or is tried again.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { ActionContext } from './types';

export type Origin = Pick<ActionContext, 'unsigned' | 'pageMasterId' | 'wasKept'>;

export const originOf = ({ unsigned, pageMasterId, wasKept }: ActionContext = {}): Origin => ({
  ...(unsigned && { unsigned }),
  ...(wasKept && { wasKept }),
  ...(pageMasterId !== undefined && { pageMasterId }),
});

/**
 * Whether the product itself has allowed it, in a code that the person has just read. Others can only pretend
 * to be sealed, and what has waited may run when the person has left.
 */
export const isAllowedByCode = ({ sealed, unsigned, pageMasterId, wasKept }: ActionContext = {}): boolean =>
  sealed === true && !unsigned && pageMasterId === undefined && !wasKept;

/** A command stands where the one stands that brings it, as far as it says nothing else. */
export const placedBy = (place: ActionContext | undefined, command: PlainObject): PlainObject =>
  place ? { ...command, context: { ...place, ...(isObject(command.context) && command.context) } } : command;

/** What the command says of its own origin doesn't count. */
export const fromOrigin = (command: PlainObject, origin: Origin): PlainObject =>
  Object.keys(origin).length > 0
    ? { ...command, context: { ...(isObject(command.context) && command.context), ...origin } }
    : command;

const isCommand = ({ object, action }: PlainObject): boolean => typeof object === 'string' && action !== undefined;

/** Any data with the commands that lie in them, at whatever depth and under whatever name. */
export function markCommands(value: unknown, origin: Origin): unknown {
  if (Object.keys(origin).length === 0) return value;
  if (Array.isArray(value)) return value.map((item) => markCommands(item, origin));
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [name, markCommands(member, origin)]);
  const marked: PlainObject = Object.fromEntries(members);
  return isCommand(marked) ? fromOrigin(marked, origin) : marked;
}
