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

export function isOrvikEndpoint(address: string, settings: RemoteSettings): boolean {
  const url = parse(address);
  if (!url) return false;
  const hosts = ownHosts(settings);
  // Development serves without encryption; such an address must be a configured one as it stands.
  if (hosts.some((host) => host.origin === url.origin)) return true;
  const isKnown = isOwnHost(url.hostname) || hosts.some((host) => host.hostname === url.hostname);
  return url.protocol === 'https:' && isKnown;
}
