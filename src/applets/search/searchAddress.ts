/** Where a shop's own search finds something. */
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { renderObject, substituteUri } from '@/core/util/templates';
import { isRemoteUrl } from '@/core/util/url';

/** As queries write what lies within something else: a[b], a[0]. */
function leavesOf(value: unknown, name: string): readonly (readonly [string, string])[] {
  if (value === undefined || value === null) return [];
  if (!Array.isArray(value) && !isObject(value)) return [[name, String(value)]];
  return Object.entries(value).flatMap(([key, part]) => leavesOf(part, name ? `${name}[${key}]` : key));
}

function withFields(address: string, fields: PlainObject, text: string): string {
  const target = new URL(address);
  for (const [name, value] of leavesOf(renderObject(fields, { query: text }), '')) target.searchParams.set(name, value);
  return target.href;
}

/** Null when the shop has no search, or nothing was typed. */
export function getSearchAddress(config: PlainObject | undefined, typed: string): string | null {
  const words = typed.split(/\s+/).filter(Boolean);
  const template = getText(config, 'default.url');
  if (words.length === 0 || !template) return null;
  const address = substituteUri(template, { query: words.map(encodeURIComponent).join('+') });
  if (!isRemoteUrl(address) || !URL.canParse(address)) return null;
  const fields = getField(config, 'default.qs', 'object');
  return fields ? withFields(address, fields, words.join(' ')) : address;
}
