import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type Address, hostOf, isOnWeb, readAddress } from '@/platform/address';

const SITE = /https?:\/\/[^/?#\s"\\]+/gi;

/** The sites that the brand itself names, for one of its widgets or otherwise. */
const sitesOf = (cardMaster: CardMaster | undefined): Address[] =>
  (JSON.stringify(cardMaster ?? {}).match(SITE) ?? []).flatMap((site) => readAddress(site) ?? []);

/** Whether a page lies on one of them. */
export function isOnOwnSite(page: string, cardMaster: CardMaster | undefined): boolean {
  const address = readAddress(page);
  return address !== undefined && sitesOf(cardMaster).some((site) => new URL(site).origin === new URL(address).origin);
}

const isSafe = (address: Address): boolean => /^(?:https|wss):/.test(address);

/** Whether whoever is at the address belongs to the brand: its sites, and what lies below them. */
export function isOfBrand(address: Address, cardMaster: CardMaster | undefined): boolean {
  const host = hostOf(address);
  const isBelow = (site: Address): boolean => `.${host}`.endsWith(`.${hostOf(site).replace(/^www\./, '')}`);
  return isOnWeb(address) && sitesOf(cardMaster).some((site) => isBelow(site) && (isSafe(address) || !isSafe(site)));
}
