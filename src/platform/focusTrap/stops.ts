/** A frame, too: the page in it is scrolled by keys once it has the focus. */
const STOPS = 'a[href], button, input, select, textarea, iframe, [tabindex]:not([tabindex="-1"])';

export const isStop = (element: HTMLElement): boolean =>
  element.tabIndex >= 0 &&
  element.checkVisibility() &&
  !element.matches(':disabled, [aria-disabled="true"], [aria-hidden="true"] *');

/** What the keyboard's focus can rest on in a part of the page. */
export const focusStops = (area: HTMLElement): HTMLElement[] =>
  Array.from(area.querySelectorAll<HTMLElement>(STOPS)).filter(isStop);
