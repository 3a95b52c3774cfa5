/** The seconds until another code may be asked for, told from the clock: the phone can sleep meanwhile. */
import { useCallback, useEffect, useState } from 'react';

const SECOND_MS = 1000;
const secondsUntil = (time: number): number => Math.max(0, Math.ceil((time - Date.now()) / SECOND_MS));

export function useResendCountdown(initialExpiry = 0) {
  const [expiresAt, setExpiresAt] = useState(initialExpiry);
  const [countdown, setCountdown] = useState(() => secondsUntil(initialExpiry));

  useEffect(() => {
    const tick = (): void => {
      const left = secondsUntil(expiresAt);
      setCountdown(left);
      if (left === 0) clearInterval(timer);
    };
    const timer = setInterval(tick, SECOND_MS);
    tick();
    return () => clearInterval(timer);
  }, [expiresAt]);

  return { countdown, waitUntil: setExpiresAt, endWait: useCallback(() => setExpiresAt(0), []) };
}
