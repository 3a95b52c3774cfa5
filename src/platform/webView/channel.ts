/** What a page in the browser's stand-in of a web view tells the app. */
export const PAGE_CHANNEL = 'orvikPage';

export interface FromPage {
  message?: string;
  scroll?: { offset: number; contentHeight: number; viewHeight: number };
  /** Everything that the page has stored. */
  store?: Record<string, string>;
  /** Escape was pressed in the page, and meant nothing there. */
  escapes?: boolean;
  goTo?: string;
  /** Fields of a form that goes to the address. */
  query?: Array<[string, string]>;
  post?: Array<[string, string]>;
}
