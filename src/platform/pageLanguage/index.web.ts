import { inBrowser } from '../host';

/** Screen readers choose their voice by it, and browsers the shapes of Han characters and where lines may end. */
export function setPageLanguage(language: string): void {
  if (inBrowser) document.documentElement.lang = language;
}
