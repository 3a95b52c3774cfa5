import { isObject } from '@/core/util/objects';

const DATABASE_LISTS = ['List', 'RealmList'];

const typeOf = (value: object): string => Object.getPrototypeOf(value)?.constructor?.name || 'Object';

/** Of a value that has no JSON, all that can be read. */
function walk(value: object, path: ReadonlySet<unknown>): unknown {
  try {
    const fields = Object.keys(value).flatMap((key): Array<[string, unknown]> => {
      try {
        const field: unknown = Reflect.get(value, key);
        return [[key, typeof field === 'function' ? '[Function]' : safeSerializeRealmObject(field, path)]];
      } catch {
        return [];
      }
    });
    return fields.length > 0 ? Object.fromEntries(fields) : { '[Type]': typeOf(value) };
  } catch {
    return { '[Error]': 'Serialization failed' };
  }
}

/**
 * A live record, or anything else, as plain data that can be shown and handed on. Never fails; `path` are the objects
 * that the value lies in.
 */
export function safeSerializeRealmObject(value: unknown, path: ReadonlySet<unknown> = new Set()): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (path.has(value)) return '[Circular]';
  const within = new Set([...path, value]);
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? String(value) : value.toISOString();
  if (Array.isArray(value)) return value.map((element) => safeSerializeRealmObject(element, within));
  if (DATABASE_LISTS.includes(typeOf(value))) {
    try {
      return [...(value as Iterable<unknown>)].map((element) => safeSerializeRealmObject(element, within));
    } catch {
      const { length }: { length?: unknown } = value;
      return `[Realm.List: ${typeof length === 'number' ? length : 0} items]`;
    }
  }
  try {
    const copy: unknown = JSON.parse(JSON.stringify(value));
    return isObject(copy) ? copy : {};
  } catch {
    return walk(value, within);
  }
}
