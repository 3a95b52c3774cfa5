/**
 * All that the person has goes to the product's servers. The settings choose among them and name no others, whenever
 * and from wherever those have come: they are read here each time, not where they are stored.
 */
import { logger } from '@/core/log/logger';
import { isOwnHost } from '@/core/settings/appAddresses';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { isObject, type PlainObject } from '@/core/util/objects';
import { originOf } from '@/core/util/url';
import { type Address, readAddress } from '@/platform/address';

const log = logger('SettingsService');

const { host, websocket } = BASE_SETTINGS.APIs;
const BUILT_IN: ReadonlySet<string> = new Set([host, websocket].flatMap(Object.values).flat().map(originOf));

function isOwnServer(address: Address): boolean {
  const { protocol, hostname } = new URL(address);
  // A backend of development lies on the machine itself.
  const isLocal = process.env.NODE_ENV !== 'production' && ['localhost', '127.0.0.1'].includes(hostname);
  return isLocal || BUILT_IN.has(originOf(address)) || (/^(?:https|wss):$/.test(protocol) && isOwnHost(hostname));
}

/** Also one with holes ("https://one.example:{port}"), or a mere beginning, which a call would make whole. */
const beginsAddress = (text: string): boolean => /^[a-z][a-z\d+.-]*:/i.test(text.replace(/[\p{C}\s]/gu, ''));

/** What is no address is a path on one of the servers, or a word. */
function isAllowed(value: unknown): boolean {
  if (typeof value !== 'string' || !beginsAddress(value)) return true;
  const address = readAddress(value);
  if (address && isOwnServer(address)) return true;
  log.warn('settings.host.invalid', { host: value });
  return false;
}

/** The server's settings of its calls, hosts and sockets, without what leads to anybody else. */
export function withOwnServers(settings: PlainObject): PlainObject {
  const clean = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.filter(isAllowed).map(clean);
    return isObject(value) ? withOwnServers(value) : value;
  };
  const allowed = Object.entries(settings).filter(([, value]) => isAllowed(value));
  return Object.fromEntries(allowed.map(([name, value]) => [name, clean(value)]));
}
