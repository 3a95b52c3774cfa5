import { useEffect, useRef } from 'react';

/** Tells whoever holds the card that nothing may move, and that it may again, also when the card goes. */
export function useBusyReport(isBusy: boolean, onBusy?: (isBusy: boolean) => void): void {
  const report = useRef(onBusy);
  useEffect(() => {
    report.current = onBusy;
  });
  useEffect(() => {
    if (!isBusy) return;
    report.current?.(true);
    return () => report.current?.(false);
  }, [isBusy]);
}
