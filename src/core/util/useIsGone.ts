import { useCallback, useEffect, useRef } from 'react';

/** Tells work that outlives its screen whether that is gone: closed, or left by a sign-out. */
export function useIsGone(): () => boolean {
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);
  return useCallback(() => isGone.current, []);
}
