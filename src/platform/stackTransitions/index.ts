import type { FollowStackTransitions } from './types';

export const followStackTransitions: FollowStackTransitions = (onEnd) => ({ transitionEnd: onEnd });
