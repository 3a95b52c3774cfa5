import { useEffect, useRef } from 'react';
import { inBrowser } from '../host';
import type { UseFocusTrap } from './types';

const STOPS = 'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"])';

function focusStops(area: HTMLElement): HTMLElement[] {
  return Array.from(area.querySelectorAll<HTMLElement>(STOPS)).filter(
    (stop) => stop.checkVisibility() && !stop.matches(':disabled, [aria-disabled="true"], [aria-hidden="true"] *'),
  );
}

/** The areas that hold the focus, newest last: only the last one steers it. */
let holders: readonly HTMLElement[] = [];

function hold(area: HTMLElement): () => void {
  holders = [...holders, area];
  const before = document.activeElement;
  if (!area.contains(before)) {
    // The area itself, so that a screen reader begins with its name and not with its last button.
    area.tabIndex = -1;
    area.style.outline = 'none';
    area.focus({ preventScroll: true });
  }

  const turnRound = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || holders.at(-1) !== area) return;
    const stops = focusStops(area);
    const [first, last] = [stops[0], stops.at(-1)];
    const current = document.activeElement;
    const isLeaving = !area.contains(current) || current === (event.shiftKey ? first : last);
    if (!isLeaving && !(event.shiftKey && current === area) && first) return;
    event.preventDefault();
    ((event.shiftKey ? last : first) ?? area).focus();
  };
  document.addEventListener('keydown', turnRound);
  return () => {
    holders = holders.filter((other) => other !== area);
    document.removeEventListener('keydown', turnRound);
    if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
  };
}

export const useFocusTrap: UseFocusTrap = (isActive) => {
  const ref = useRef(null);
  useEffect(() => {
    const area: unknown = ref.current;
    return isActive && inBrowser && area instanceof HTMLElement ? hold(area) : undefined;
  }, [isActive]);
  return ref;
};
