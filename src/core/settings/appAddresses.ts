import { type Address, hostOf } from '@/platform/address';
import { buildSettings } from './buildSettings';

const { domain, shortLinkHost } = buildSettings;

export const APP_SCHEME = 'orvik:';

/** The host of an address that lies on one of the product's own, at whatever port. */
export const isOwnHost = (host: string): boolean => {
  const name = host.toLowerCase().replace(/:\d+$/, '');
  return name === domain || name === shortLinkHost || name.endsWith(`.${domain}`);
};

/** Whether a phone hands the address to the app itself: one in its own scheme, or on the web under the product's name. */
export const isAppAddress = (address: Address): boolean =>
  address.startsWith(APP_SCHEME) || (/^https?:/.test(address) && isOwnHost(hostOf(address)));
