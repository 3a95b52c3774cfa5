import { inBrowser } from '../host';

/**
 * A browser begins the animation of an element anew whenever a screen that was covered comes back into the layout,
 * and what has long been there would fade in again.
 */
export function playEntrancesOnce(): void {
  if (!inBrowser) return;
  document.addEventListener('animationend', ({ target, animationName }) => {
    if (target instanceof HTMLElement && target.style.animationName === animationName) target.style.animationName = '';
  });
}
