import type { CardMaster } from '@/data/records/cards/cardMaster';

const SITE = /https?:\/\/[^/?#\s"\\]+/gi;

const siteOf = (address: string): string | undefined =>
  URL.canParse(address) ? new URL(address).origin.toLowerCase() : undefined;

/** Whether a page lies on a site that the brand itself names, for one of its widgets or otherwise. */
export function isOnOwnSite(address: string, cardMaster: CardMaster | undefined): boolean {
  const site = siteOf(address);
  const named = JSON.stringify(cardMaster ?? {}).match(SITE) ?? [];
  return site !== undefined && named.some((own) => siteOf(own) === site);
}
