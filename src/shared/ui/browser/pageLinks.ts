/** Where a page leads: on within its view, or to another app. */
import { logger } from '@/core/log/logger';
import { links } from '@/platform/links';

const log = logger('PageLinks');

const INSIDE = /^(?:https?|data|blob|about):/i;
export const isLocal = (uri: string): boolean => uri.startsWith('file:');

/** A page may lead to the phone's own files only if it is one of them. */
export function leadsOn(url: string, isLocalPage = false): boolean {
  if (INSIDE.test(url) || (isLocal(url) && isLocalPage)) return true;
  if (!isLocal(url)) links.open(url).catch((cause) => log.warn('No app takes the link of a page', {}, cause));
  return false;
}
