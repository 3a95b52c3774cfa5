import type { FollowStackTransitions, HiddenScreens, PlayAnimationsOnce } from './types';

const isClosing = (data: unknown): boolean =>
  typeof data === 'object' && data !== null && 'closing' in data && data.closing === true;

export const followStackTransitions: FollowStackTransitions = (onEnd) => ({
  transitionEnd: (event) => onEnd({ closing: isClosing(event?.data) }),
});

/** The system's stack keeps the size of what it covers, and hides it from screen readers. */
export const hiddenScreens: HiddenScreens = {
  covering: { presentation: 'card' },
  detachTabs: true,
  hidden: {},
};

/** A phone does so by itself. */
export const playAnimationsOnce: PlayAnimationsOnce = () => undefined;
