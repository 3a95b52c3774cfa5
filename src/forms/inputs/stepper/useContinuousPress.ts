/** Repeats a step while a button is held, ever faster when there is far to go. */
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { feel } from '@/core/events/feel';

interface ContinuousPressOptions {
  readonly enabled: boolean;
  readonly value?: number | null;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly decrementDisabled?: boolean;
  readonly incrementDisabled?: boolean;
  readonly onDecrement: () => unknown;
  readonly onIncrement: () => unknown;
  readonly onPressOut?: () => void;
}

interface Phase {
  readonly multiplier: number;
  readonly duration: number;
}

const START_MS = 300;
const TICK_MS = 50;
/** A faster phase begins slowly, so that nobody overshoots by surprise. */
const FIRST_TICKS_MS = [150, 100, 75];
const UNTIL_RELEASE = Number.POSITIVE_INFINITY;

function planOf(stepsLeft: number): readonly Phase[] {
  if (!Number.isFinite(stepsLeft) || stepsLeft <= 60) return [{ multiplier: 1, duration: UNTIL_RELEASE }];
  const slow = { multiplier: 1, duration: 3000 };
  if (stepsLeft <= 600) return [slow, { multiplier: 10, duration: UNTIL_RELEASE }];
  return [slow, { multiplier: 10, duration: 2000 }, { multiplier: 100, duration: UNTIL_RELEASE }];
}

function stepsLeftOf({ value, min, max, step = 1 }: ContinuousPressOptions, isUp: boolean): number {
  const bound = isUp ? max : min;
  if (typeof value !== 'number' || bound === undefined || !(step > 0)) return UNTIL_RELEASE;
  return Math.max((isUp ? bound - value : value - bound) / step, 0);
}

export function useContinuousPress(options: ContinuousPressOptions) {
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });
  const { hold, stop } = useMemo(() => {
    const timers = new Set<ReturnType<typeof setTimeout>>();
    const clear = () => {
      for (const timer of timers) clearTimeout(timer);
      timers.clear();
    };
    const after = (delay: number, run: () => void) => {
      const timer = setTimeout(() => {
        timers.delete(timer);
        run();
      }, delay);
      timers.add(timer);
    };
    const isBlocked = (isUp: boolean) =>
      Boolean(isUp ? latest.current.incrementDisabled : latest.current.decrementDisabled);

    function tick(isUp: boolean, multiplier: number, count: number): void {
      if (isBlocked(isUp)) return;
      if (multiplier === 1) feel();
      else if (count % 3 === 0) feel('impactMedium');
      for (let done = 0; done < multiplier && !isBlocked(isUp); done += 1) {
        // Read anew each time: a step builds on the one before.
        if (isUp) latest.current.onIncrement();
        else latest.current.onDecrement();
      }
    }
    function run(isUp: boolean, [phase, ...later]: readonly Phase[]): void {
      if (!phase) return;
      const { multiplier, duration } = phase;
      const next = (count: number) => {
        const delay = multiplier === 1 ? TICK_MS : (FIRST_TICKS_MS[count - 1] ?? TICK_MS);
        after(delay, () => {
          next(count + 1);
          tick(isUp, multiplier, count);
        });
      };
      if (Number.isFinite(duration)) {
        after(duration, () => {
          clear();
          run(isUp, later);
        });
      }
      next(1);
    }
    return {
      stop: clear,
      hold: (isUp: boolean) => () => {
        clear();
        feel('impactMedium');
        const plan = planOf(stepsLeftOf(latest.current, isUp));
        after(START_MS, () => run(isUp, plan));
      },
    };
  }, []);
  useEffect(() => stop, [stop]);

  const { enabled, onPressOut } = options;
  return {
    startDecrement: enabled ? hold(false) : undefined,
    startIncrement: enabled ? hold(true) : undefined,
    handlePressOut: () => {
      stop();
      onPressOut?.();
    },
    touchSafetyHandlers: enabled ? { onTouchEnd: stop, onTouchCancel: stop } : undefined,
  };
}
