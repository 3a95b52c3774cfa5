/** Where a command that was written elsewhere sends its request, and what of it goes along. */
import { ACTION } from '@/core/errors/codes';
import { getText, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { CommandError } from '../../command/commandError';
import { type CommandData, recordIn, textIn } from '../../command/data';

const OBJECT_ID = /^[\da-f]{24}$/i;
const TEMPLATE = /\{\{|\}\}/;
const TENANT_HEADERS = ['tenant-code', 'x-orvik-tenant'];

export const refuseData = (message: string): never => {
  throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, message);
};

/** An address of a group of hosts, by the group's key. */
export function hostUnder(hosts: PlainObject, key: string): string {
  const host = Object.hasOwn(hosts, key) ? getText(hosts, key) : undefined;
  if (host) return host;
  const known = Object.keys(hosts).filter((name) => getText(hosts, name));
  return refuseData(`Unknown host key: "${key}". Valid keys: ${known.join(', ')}`);
}

export const joinPath = (host: string, path: string): string =>
  path ? `${host.replace(/\/$/, '')}/${path.replace(/^\//, '')}` : host;

/** Names the circuit breaker: one broken resource leaves the others alone. */
export function endpointKeyOf(address: string): string {
  try {
    const [segment] = new URL(address).pathname.split('/').filter(Boolean);
    return `Action.${segment ?? 'remote'}`;
  } catch {
    return 'Action.remote';
  }
}

/** Why the place that a body names is none, if it isn't one: an order for nowhere must not go out. */
export function findPlaceFault(data: CommandData): string | undefined {
  const written = textIn(data, 'body.spot.location');
  if (written !== undefined && TEMPLATE.test(written)) return 'unresolvedTemplate';
  const location = recordIn(data, 'body.spot.location');
  if (!location) return undefined;
  const placeId = textIn(location, 'placeId');
  if (!placeId) return 'missingPlaceId';
  if (TEMPLATE.test(placeId)) return 'unresolvedTemplate';
  return OBJECT_ID.test(placeId) ? undefined : 'invalidPlaceId';
}

/** A read has no body: its fields go into the address, unless that has a query of its own. */
export function withQuery(address: string, fields: PlainObject | undefined): string | undefined {
  if (!fields || address.includes('?')) return undefined;
  const query = Object.entries(fields)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(toDisplayString(value))}`);
  return query.length > 0 ? `${address}?${query.join('&')}` : undefined;
}

/** The tenant follows from the target alone, whatever the command says in its headers. */
export function headersOf(...layers: readonly unknown[]): Record<string, string> {
  const entries = layers.filter(isObject).flatMap(Object.entries);
  return Object.fromEntries(
    entries
      .filter(([name, value]) => isFilled(value) && !TENANT_HEADERS.includes(name.toLowerCase()))
      .map(([name, value]) => [name, toDisplayString(value)]),
  );
}
