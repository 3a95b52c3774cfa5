/** What the app tells a brand's page: plain data, whose texts a page can write into itself as they are. */
import { logger } from '@/core/log/logger';
import { escapeHtml } from '@/core/util/escapeHtml';
import { isObject } from '@/core/util/objects';

const log = logger('WebWidget');
const MAX_DEPTH = 10;

/** `seen` holds what was met already: each record is told once. */
export function sanitizeForInjection(value: unknown, depth = 0, seen = new Set<object>()): unknown {
  const replaceBy = (text: string): string => {
    log.warn('Something can not be told to a page', { text });
    return text;
  };
  if (depth > MAX_DEPTH) return replaceBy('[Max Depth Exceeded]');
  if (value === null || value === undefined || typeof value === 'number' || typeof value === 'boolean') return value;
  if (typeof value === 'string') return escapeHtml(value);
  if (!Array.isArray(value) && !isObject(value)) return replaceBy('[Unsupported Type]');
  if (seen.has(value)) return replaceBy('[Circular Reference]');
  seen.add(value);
  const read = (member: unknown) => sanitizeForInjection(member, depth + 1, seen);
  if (Array.isArray(value)) return value.map(read);
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, read(member)]));
}
