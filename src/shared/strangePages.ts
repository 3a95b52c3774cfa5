/**
 * Pages on hosts that neither the product has nor a brand names. The phone's own browser shows them: it asks before a
 * page sees through the camera or learns where the person is, and no page hides there whose it is.
 */
import { isAppAddress } from '@/core/settings/appAddresses';
import { isOfSomeBrand } from '@/data/repositories/brandHosts';
import type { Address } from '@/platform/address';
import { links } from '@/platform/links';
import { type LinkOpener, openLink } from './openLink';

export const isStrange = (page: Address): boolean =>
  /^https?:/.test(page) && !isAppAddress(page) && !isOfSomeBrand(page);

/** In a tab that lies over the app. Where no browser can do that, the page opens in one by itself. */
export const openOver = (page: Address, opener?: LinkOpener): Promise<void> =>
  links.openTab(page).catch(() => openLink(page, opener));
