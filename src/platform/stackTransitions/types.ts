/** Listeners for the screens of a native stack that tell when one has come to rest. */
export type FollowStackTransitions = (onEnd: () => void) => Readonly<Record<string, () => void>>;
