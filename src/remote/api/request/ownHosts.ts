/**
 * Calls also go to addresses that links, codes and pages name. Only the product's own servers may
 * write records, set the clock and learn who the person is.
 */
import { isOwnHost } from '@/core/settings/appAddresses';
import type { HostGroup, RemoteSettings } from '../types';

const GROUPS: readonly HostGroup[] = ['orvik', 'crm', 'staff'];

function parse(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}

export const ownHosts = (settings: RemoteSettings): URL[] =>
  GROUPS.flatMap((group) => settings.hostPool(group)).flatMap((host) => parse(host) ?? []);

/** One of those that answer the calls. */
export function isApiServer(address: string, settings: RemoteSettings): boolean {
  const url = parse(address);
  // Development serves without encryption; such an address must be a configured one as it stands.
  const isSame = ({ origin, hostname }: URL) =>
    origin === url?.origin || (url?.protocol === 'https:' && hostname === url.hostname);
  return ownHosts(settings).some(isSame);
}

/** One of the product's, on some of which brands have their pages. */
export function isOrvikEndpoint(address: string, settings: RemoteSettings): boolean {
  const url = parse(address);
  return isApiServer(address, settings) || (url?.protocol === 'https:' && isOwnHost(url.hostname));
}
