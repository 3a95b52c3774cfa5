const STOPS = 'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"])';

/** What the keyboard's focus can rest on in a part of the page. */
export function focusStops(area: HTMLElement): HTMLElement[] {
  return Array.from(area.querySelectorAll<HTMLElement>(STOPS)).filter(
    (stop) =>
      stop.tabIndex >= 0 &&
      stop.checkVisibility() &&
      !stop.matches(':disabled, [aria-disabled="true"], [aria-hidden="true"] *'),
  );
}
