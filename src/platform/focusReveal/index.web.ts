import { inBrowser } from '../host';
import type { RevealFocus } from './types';

const targetOf = (event: unknown): unknown =>
  typeof event === 'object' && event !== null ? Reflect.get(event, 'target') : undefined;

export const revealFocus: RevealFocus = (event, open) => {
  const target = inBrowser ? targetOf(event) : undefined;
  // A tap also focuses, but only what is seen anyway.
  if (!(target instanceof HTMLElement) || !target.matches(':focus-visible')) return;
  requestAnimationFrame(() => {
    let isHidden = target.getBoundingClientRect().bottom > innerHeight;
    for (let box = target.parentElement; box; box = box.parentElement) {
      if (box.scrollTop === 0 || getComputedStyle(box).overflowY !== 'hidden') continue;
      box.scrollTop = 0;
      isHidden = true;
    }
    if (isHidden) open();
  });
};
