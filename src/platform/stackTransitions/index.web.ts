import { inBrowser } from '../host';
import type { FollowStackTransitions, HiddenScreens, PlayAnimationsOnce } from './types';

/** In a browser the stack shows a screen at once, and the navigator tells its new state only after the focus. */
export const followStackTransitions: FollowStackTransitions = (onEnd) => ({
  focus: () => void requestAnimationFrame(() => onEnd({ closing: false })),
  blur: () => void requestAnimationFrame(() => onEnd({ closing: true })),
});

// React Native's styles don't know `visibility`, which leaves a page's element its place.
const hidden = { pointerEvents: 'none', visibility: 'hidden' } as const;

/** Here a covered screen would lose its size, unless what covers it counts as see-through. */
export const hiddenScreens: HiddenScreens = {
  covering: { presentation: 'transparentModal' },
  detachTabs: false,
  hidden,
};

/** A browser begins an element's animation anew whenever the element comes back into the layout. */
export const playAnimationsOnce: PlayAnimationsOnce = () => {
  if (!inBrowser) return;
  document.addEventListener('animationend', ({ target, animationName }) => {
    if (target instanceof HTMLElement && target.style.animationName === animationName) target.style.animationName = '';
  });
};
