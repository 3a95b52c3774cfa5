import { useState } from 'react';

interface SharedElementTransition {
  readonly tag: string;
  readonly enabled?: boolean;
  readonly onStart?: () => void;
  readonly onComplete?: () => void;
}

/** Knows whether something is on its way from one screen to another. */
export function useSharedElementTransition({ tag, enabled = true, onStart, onComplete }: SharedElementTransition) {
  const [isTransitioning, setTransitioning] = useState(false);
  const change = (isUnderWay: boolean, tell?: () => void) => () => {
    if (!enabled) return;
    setTransitioning(isUnderWay);
    tell?.();
  };
  return {
    isTransitioning,
    sharedTransitionTag: enabled ? tag : '',
    start: change(true, onStart),
    complete: change(false, onComplete),
  };
}
