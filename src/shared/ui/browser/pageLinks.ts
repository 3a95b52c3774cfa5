/** Where a page leads: on within its view, or to another app. */

import { logger } from '@/core/log/logger';
import { readAddress } from '@/platform/address';
import { type LinkOpener, openLink } from '@/shared/openLink';

const log = logger('PageLinks');

const INSIDE = /^(?:https?|data|blob|about):/i;
export const isLocal = (uri: string): boolean => uri.startsWith('file:');

/** A page may lead to the phone's own files only if it is one of them. */
export function leadsOn(url: string, opener: LinkOpener, isLocalPage = false): boolean {
  if (INSIDE.test(url) || (isLocal(url) && isLocalPage)) return true;
  const address = isLocal(url) ? undefined : readAddress(url);
  if (address) openLink(address, opener).catch((cause) => log.warn('No app takes the link of a page', {}, cause));
  return false;
}
