/**
 * Reads values that may be anything: records that are gone, objects that contain themselves, getters that throw.
 * What can't be read says so in its place.
 */
import { logger } from '@/core/log/logger';
import { isObject } from '@/core/util/objects';

const log = logger('JSONViewer');

const UNREADABLE = '[Error: Cannot access object properties]';
const LONGEST_TITLE = 50;
const TITLE_FIELDS = ['fullName', 'name', 'title', 'feature', 'label', 'key', 'kind', 'id'];

const copyOf = (value: object): unknown => JSON.parse(JSON.stringify(value));

/** The keys that the value's JSON has; of a value without JSON, all of its own. */
export function safeGetKeys(value: object): string[] {
  try {
    return Object.keys(copyOf(value) as object);
  } catch {
    try {
      return Object.getOwnPropertyNames(value);
    } catch (cause) {
      log.warn('Error getting object keys', {}, cause);
      return [UNREADABLE];
    }
  }
}

export function safeGetProperty(value: object, key: string): unknown {
  let found: unknown;
  try {
    found = Reflect.get(value, key);
  } catch {
    return `[Error: Cannot access property '${key}']`;
  }
  if (typeof found !== 'object' || found === null) return found;
  try {
    return copyOf(found);
  } catch {
    return found;
  }
}

/** The value as indented JSON. Fails for one that contains itself. */
export const toJsonText = (data: unknown): string =>
  JSON.stringify(
    data,
    (key, value: unknown) => {
      if (typeof value !== 'object' || value === null) return value;
      try {
        Object.keys(value);
        return value;
      } catch {
        return `[Error: Cannot serialize object property '${key}']`;
      }
    },
    2,
  ) ?? '';

function eventTitle({ object, action, occurredAt }: Record<string, unknown>): string | null {
  if (typeof object !== 'string' || typeof action !== 'string' || !occurredAt) return null;
  const at = new Date(occurredAt as string);
  const two = (value: number): string => String(value).padStart(2, '0');
  const time = `${at.getHours() % 12 || 12}:${two(at.getMinutes())}:${two(at.getSeconds())}`;
  const day = `${at.getDate()}-${at.getMonth() + 1}-${two(at.getFullYear() % 100)}`;
  return `[${object}.${action}] ${time} ${at.getHours() < 12 ? 'am' : 'pm'} ${day}`;
}

export function extractTitleFromData(data: unknown): string {
  if (!isObject(data)) return 'Data';
  const event = eventTitle(data);
  if (event) return event;
  const named = TITLE_FIELDS.map((field) => safeGetProperty(data, field)).find(
    (value) => typeof value === 'string' || typeof value === 'number',
  );
  const title = String(named ?? 'Data');
  return title.length > LONGEST_TITLE ? `${title.slice(0, LONGEST_TITLE - 3)}...` : title;
}

/** The text in pieces; every second one is a match of the term. */
export function splitMatches(text: string, term: string): string[] {
  if (!term.trim()) return [text];
  const [searched, sought] = [text.toLowerCase(), term.toLowerCase()];
  const pieces: string[] = [];
  let from = 0;
  for (let at = searched.indexOf(sought); at >= 0; at = searched.indexOf(sought, from)) {
    pieces.push(text.slice(from, at), text.slice(at, at + term.length));
    from = at + term.length;
  }
  return [...pieces, text.slice(from)];
}
