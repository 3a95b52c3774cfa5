import { useEffect, useState } from 'react';

/** Whether somebody has waited for longer than they should without being told, or without a way out. */
export function useLongWait(isWaiting: boolean, patienceMs: number): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setLong(true), patienceMs);
    return () => {
      clearTimeout(timer);
      setLong(false);
    };
  }, [isWaiting, patienceMs]);
  return isLong;
}
