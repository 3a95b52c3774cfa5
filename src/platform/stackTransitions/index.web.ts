import type { FollowStackTransitions, HiddenScreens } from './types';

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
