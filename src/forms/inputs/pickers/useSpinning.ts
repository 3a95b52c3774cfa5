import { useCallback, useRef } from 'react';

/** Makes one signal of several wheels: they turn until the last of them rests. */
export function useSpinning(onSpinningChange?: (isSpinning: boolean) => void) {
  const spinning = useRef(new Set<string>());
  return useCallback(
    (wheel: string) => (isSpinning: boolean) => {
      const { current: wheels } = spinning;
      if (isSpinning) wheels.add(wheel);
      else wheels.delete(wheel);
      onSpinningChange?.(wheels.size > 0);
    },
    [onSpinningChange],
  );
}
