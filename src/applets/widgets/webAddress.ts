/** The address of a brand's page, as its widget puts it together. */

import { logger } from '@/core/log/logger';
import { isOver } from '@/core/time/period';
import { matchesCondition } from '@/core/util/conditions';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { WidgetContext } from '@/widgets/types';
import { describeDate, describeTime, readSpot } from '../bridge/contextActions';

const log = logger('WebWidget');

/** The first variant whose condition holds; one without a condition always does. */
function findRoute(routes: readonly unknown[], facts: PlainObject): PlainObject | undefined {
  return routes.filter(isObject).find(({ qualifiers }) => matchesCondition(qualifiers, facts));
}

/** As it applies now: here, at this time, to this card and person. */
export function withVariant(param: PlainObject, context: WidgetContext, now = new Date()): PlainObject {
  const { card, person } = context;
  if (!Array.isArray(param.routes)) return withValidity(param, card.endTime, now);
  const spot = readSpot({ context }) ?? { isCheckedIn: false };
  try {
    return {
      ...param,
      ...findRoute(param.routes, { time: describeTime(now), date: describeDate(now), spot, card, person }),
    };
  } catch (cause) {
    log.warn('The variants of a page cannot be read', {}, cause);
    return param;
  }
}

/** What holds while the card can be used, and once it has ended. */
export function withValidity(param: PlainObject, endTime: Date | null | undefined, now = new Date()): PlainObject {
  const { valid, expired } = param;
  const fitting = isOver(endTime, now) ? expired : valid;
  return isObject(fitting) ? { ...param, ...fitting } : param;
}

const namesIn = (address: string): Set<string> =>
  new Set([...address.replace(/^[^?]*\??/, '').matchAll(/(?:^|&)([^=&#]+)/g)].map(([, name = '']) => name));

function joinerAfter(address: string): string {
  if (address.endsWith('?') || address.endsWith('&')) return '';
  if (address.includes('?')) return '&';
  return address.endsWith('/') ? '?' : '/?';
}

/** Names that the address has already stay as they are there. */
export function withQuery(address: string, query: unknown, isEncoded = true): string {
  const known = namesIn(address);
  const write = (value: unknown) => (isEncoded ? encodeURIComponent(String(value)) : String(value));
  const pairs = Object.entries(isObject(query) ? query : {})
    .filter(([name, value]) => value !== null && value !== undefined && !known.has(encodeURIComponent(name)))
    .map(([name, value]) => `${write(name)}=${write(value)}`);
  return address && pairs.length > 0 ? address + joinerAfter(address) + pairs.join('&') : address;
}
