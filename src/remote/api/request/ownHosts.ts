/**
 * Calls also go to addresses that links, codes and pages name. Only the product's own servers may
 * write records, set the clock and learn who the person is.
 */
import { getValue } from '@/core/util/objects';
import type { HostGroup, RemoteSettings } from '../types';

const GROUPS: readonly HostGroup[] = ['orvik', 'crm', 'staff'];

function parse(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}

const isWithin = (hostName: string, domain: string): boolean => {
  const name = domain.toLowerCase().replace(/^\./, '');
  return name !== '' && (hostName === name || hostName.endsWith(`.${name}`));
};

export const ownHosts = (settings: RemoteSettings): URL[] =>
  GROUPS.flatMap((group) => settings.hostPool(group)).flatMap((host) => parse(host) ?? []);

export function isOrvikEndpoint(address: string, settings: RemoteSettings): boolean {
  const url = parse(address);
  if (!url) return false;
  const hosts = ownHosts(settings);
  // Development serves without encryption; such an address must be a configured one as it stands.
  if (hosts.some((host) => host.origin === url.origin)) return true;
  if (url.protocol !== 'https:') return false;
  const domains = getValue(settings.getApp('domain'), 'orvik');
  return (
    hosts.some((host) => host.hostname === url.hostname) ||
    (Array.isArray(domains) && domains.some((domain) => typeof domain === 'string' && isWithin(url.hostname, domain)))
  );
}
