/** Where a link in a brand's text leads: into the app's own browser, or to the app that its scheme belongs to. */

import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isRemoteUrl, originOf } from '@/core/util/url';
import { addressOf } from '@/platform/address';
import { openLink } from '@/shared/openLink';

const log = logger('HtmlView');

export interface LinkRouting {
  /** "browser" leaves the app for web pages, too. */
  readonly linkBehavior?: 'inapp' | 'browser';
  /** As a sheet from below, or as the next screen. */
  readonly presentationStyle?: 'modal' | 'push';
  /** Whose colours the app's browser takes. */
  readonly brandMasterId?: string;
}

export async function followLink(address: string, routing: LinkRouting): Promise<void> {
  const { linkBehavior = 'inapp', presentationStyle = 'push', brandMasterId } = routing;
  if (!address) return;
  if (isRemoteUrl(address) && linkBehavior === 'inapp') {
    const options = { presentation: presentationStyle === 'modal' ? 'modal' : 'card' };
    const params = { url: address, ...(brandMasterId && { brandMasterId }), options };
    emitSystemEvent(Events.NAVIGATION_REQUESTED, { route: 'BrowserScreen', params }, EventSource.USER, 'HtmlView');
    return;
  }
  try {
    await openLink(addressOf(address), { asker: { page: brandMasterId } });
  } catch {
    // The failure's own message can hold the address.
    log.error('Failed to open link', { href: originOf(address) });
  }
}
