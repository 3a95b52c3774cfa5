import { useEffect } from 'react';

/** Closes after so many milliseconds; 0 leaves it to a tap. */
export function useAutoClose(onClose: (() => void) | undefined, duration: number): void {
  useEffect(() => {
    if (!(duration > 0) || !onClose) return;
    const timer = setTimeout(onClose, duration);
    return () => clearTimeout(timer);
  }, [duration, onClose]);
}
