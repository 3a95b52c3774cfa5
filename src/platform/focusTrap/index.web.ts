import { useEffect, useRef } from 'react';
import { inBrowser } from '../host';
import type { UseFocusTrap } from './types';

const STOPS = 'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"])';

function focusStops(area: HTMLElement): HTMLElement[] {
  return Array.from(area.querySelectorAll<HTMLElement>(STOPS)).filter(
    (stop) => stop.checkVisibility() && !stop.matches(':disabled, [aria-disabled="true"], [aria-hidden="true"] *'),
  );
}

function hold(area: HTMLElement): () => void {
  const before = document.activeElement;
  if (!area.contains(before)) {
    // The area itself, so that a screen reader begins with its name and not with its last button.
    area.tabIndex = -1;
    area.style.outline = 'none';
    area.focus({ preventScroll: true });
  }

  const turnRound = (event: KeyboardEvent) => {
    if (event.key !== 'Tab') return;
    const stops = focusStops(area);
    const [first, last] = [stops[0], stops.at(-1)];
    const current = document.activeElement;
    const isLeaving = !area.contains(current) || current === (event.shiftKey ? first : last);
    if (!isLeaving && !(event.shiftKey && current === area) && first) return;
    event.preventDefault();
    (event.shiftKey ? last : first)?.focus();
  };
  document.addEventListener('keydown', turnRound);
  return () => {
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
