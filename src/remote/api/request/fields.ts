/** What a request says beside its address, as the server will read it. */
import { isObject, parseJson } from '@/core/util/objects';

/** A text could be read in another way than the one that was looked at. One that is no JSON is nothing but a text. */
export function readBody(body: unknown): unknown {
  const read = typeof body === 'string' ? parseJson(body) : undefined;
  return typeof read === 'object' ? read : body;
}

interface Field {
  readonly name: string;
  readonly text: string;
}

/** All texts at whatever depth, names of fields too, also those in a text that holds JSON itself. */
export function fieldsIn(value: unknown, name = ''): readonly Field[] {
  if (typeof value === 'string') {
    const read = readBody(value);
    return [{ name, text: value }, ...(read === value ? [] : fieldsIn(read, name))];
  }
  if (Array.isArray(value)) return value.flatMap((item) => fieldsIn(item, name));
  if (!isObject(value)) return [];
  return Object.entries(value).flatMap(([key, member]) => [{ name, text: key }, ...fieldsIn(member, key)]);
}
