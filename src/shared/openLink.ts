/**
 * Opens a link that somebody other than the person has written: a page, a code, a brand's text. One that leads into
 * the app itself would come back from the phone as anybody's, so it stays inside, with a word on whose it is.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isAppAddress } from '@/core/settings/appAddresses';
import type { Address } from '@/platform/address';
import { links } from '@/platform/links';
import { openWith } from '@/platform/links/intents';

export interface LinkOpener {
  /** Whoever asks, as actions know them. */
  readonly asker?: object;
  /** The page that shows, and the brand that it was opened for: it speaks for that if it lies on the brand's site. */
  readonly page?: { readonly address: string; readonly cardId?: string; readonly masterId?: string };
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** It may do no more than whoever has opened it. */
    [Events.LINK_OPENED]: { url: string; opener: LinkOpener };
  }
}

export const openLink = (address: Address, { asker, page }: LinkOpener = {}): Promise<void> =>
  openWith(async (link) => {
    if (isAppAddress(link))
      globalEventEmitter.emit(Events.LINK_OPENED, { url: link, opener: { asker, page } }, 'openLink');
    else await links.open(link);
  }, address);
