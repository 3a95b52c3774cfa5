import type { FollowStackTransitions } from './types';

/** In a browser the stack shows a screen at once, and the navigator tells its new state only after the focus. */
export const followStackTransitions: FollowStackTransitions = (onEnd) => ({
  focus: () => void requestAnimationFrame(onEnd),
});
