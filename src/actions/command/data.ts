/**
 * How commands read what they are given. Links, codes and filled placeholders know texts alone: "3" is a number
 * there, "false" a flag, and lists and records come as JSON. So the data are closed to all but these readers, and
 * whatever lies in them is, too. A path leads through them: "ticket.masterIds", "items.0.sku".
 */
import { toNumber } from '@/core/util/numbers';
import { asText, getValue, isObject, type PlainObject, parseJson, type Sealed, textsIn } from '@/core/util/objects';
import { markCommands } from '../asker';

export type CommandData = Sealed;
type Source = CommandData | undefined;

/** Nobody can say who wrote a command that came inside a text, so it gets no rights at all. */
const UNKNOWN = { open: 'code', page: '', isKept: true } as const;

/** For whoever brings a command. */
export const sealed = (data: object): CommandData => data as CommandData;

/** For whoever keeps a record or sends it on as it is, and reads nothing of it. */
export function asWritten(data: CommandData): PlainObject;
export function asWritten(data: Source): PlainObject | undefined;
export function asWritten(data: Source): PlainObject | undefined {
  return data as object | undefined as PlainObject | undefined;
}

type Reader = (data: CommandData, path: string) => unknown;

/** For whoever counts with some members of a record, or asks them: those are read, and left out where they are unsound. */
export function asRead(data: CommandData, readers: Readonly<Record<string, Reader>>): PlainObject {
  const read = Object.entries(readers).map(([name, reader]) => [name, reader(data, name)]);
  const members = Object.entries({ ...asWritten(data), ...Object.fromEntries(read) });
  return Object.fromEntries(members.filter(([, value]) => value !== undefined));
}

/** What a text holds that is a list or a record. */
function opened(value: unknown): unknown {
  const told = typeof value === 'string' ? parseJson(value) : undefined;
  return typeof told === 'object' && told !== null ? markCommands(UNKNOWN, told) : value;
}

const find = (data: Source, path: string): unknown =>
  path.split('.').reduce<unknown>((value, name) => getValue(opened(value), name), data);

/** For answers and events, which take over what they don't read. Whether it is there can be asked, no more. */
export const memberIn = (data: Source, path: string): CommandData | undefined =>
  (opened(find(data, path)) as CommandData | null | undefined) ?? undefined;

export const textIn = (data: Source, path: string): string | undefined => asText(find(data, path));

export const numberIn = (data: Source, path: string): number | undefined => toNumber(find(data, path));

export function flagIn(data: Source, path: string): boolean | undefined {
  const value = find(data, path);
  if (typeof value === 'boolean') return value;
  return value === 'true' || value === 'false' ? value === 'true' : undefined;
}

export function listIn(data: Source, path: string): readonly CommandData[] | undefined {
  const value = opened(find(data, path));
  return Array.isArray(value) ? value : undefined;
}

export function recordIn(data: Source, path: string): CommandData | undefined {
  const value = opened(find(data, path));
  return isObject(value) ? sealed(value) : undefined;
}

/** The records in a list; none where there is no list. */
export const recordsIn = (data: Source, path: string): CommandData[] =>
  (listIn(data, path) ?? []).filter((item) => isObject(asWritten(item)));

/** The ids or other names in a list, without empty ones. */
export const namesIn = (data: Source, path: string): string[] => textsIn(listIn(data, path));
