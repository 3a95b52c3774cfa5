/**
 * What a page in the browser's stand-in of a web view tells the app. The page is made with a key, by which it hands
 * over a port of its own: one that a script has led the frame to has neither.
 */
export const PAGE_CHANNEL = 'orvikPage';

export interface FromPage {
  message?: string;
  scroll?: { offset: number; contentHeight: number; viewHeight: number };
  /** Everything that the page has stored. */
  store?: Record<string, string>;
  /** Escape was pressed in the page, and meant nothing there. */
  escapes?: boolean;
  /** Its own name for itself. */
  title?: string;
  goTo?: string;
  /** Fields of a form that goes to the address. */
  query?: Array<[string, string]>;
  post?: Array<[string, string]>;
}
