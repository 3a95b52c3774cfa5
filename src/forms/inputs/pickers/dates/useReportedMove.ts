import { useEffect, useRef } from 'react';

/** Tells the owner once that a picker stands on another time than it was given, or has a time of its own. */
export function useReportedMove(shown: Date, given: Date | undefined, onChange: (date: Date) => void): void {
  const reported = useRef<number>(undefined);
  const [to, from] = [shown.getTime(), given?.getTime()];
  useEffect(() => {
    if (to === from || to === reported.current) return;
    reported.current = to;
    onChange(new Date(to));
  }, [to, from, onChange]);
}
