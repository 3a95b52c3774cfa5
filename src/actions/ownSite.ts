import type { CardMaster } from '@/data/records/cards/cardMaster';
import { isBesideBrand } from '@/data/repositories/brandHosts';
import { type Address, isOnWeb, readAddress } from '@/platform/address';

const SITE = /https?:\/\/[^/?#\s"\\]+/gi;

/** The sites that the brand itself names, for one of its widgets or otherwise. */
const sitesOf = (cardMaster: CardMaster | undefined): Address[] =>
  (JSON.stringify(cardMaster ?? {}).match(SITE) ?? []).flatMap((site) => readAddress(site) ?? []);

/** Whether a page lies on one of them. */
export function isOnOwnSite(page: string, cardMaster: CardMaster | undefined): boolean {
  const address = readAddress(page);
  if (!address || !isOnWeb(address) || !cardMaster) return false;
  const { origin } = new URL(address);
  return sitesOf(cardMaster).some((site) => new URL(site).origin === origin) && !isBesideBrand(address, cardMaster);
}
