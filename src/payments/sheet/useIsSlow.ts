import { useEffect, useState } from 'react';

/** What takes longer than people wait can be left alone: whoever leaves is told how it ends. */
export function useIsSlow(isRunning: boolean, patienceMs: number): boolean {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(() => setSlow(true), patienceMs);
    return () => {
      clearTimeout(timer);
      setSlow(false);
    };
  }, [isRunning, patienceMs]);
  return isSlow;
}
