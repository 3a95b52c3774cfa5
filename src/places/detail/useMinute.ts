/** The time as screens need it that tell of opening hours: a new one each minute, and at once on return to the app. */
import { useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';

const MINUTE = 60_000;

const listeners = new Set<() => void>();
let minute = 0;
let end: (() => void) | null = null;

const read = (): number => {
  // Between two screens nobody keeps the time.
  if (!end) minute = Math.floor(Date.now() / MINUTE);
  return minute;
};

function begin(): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const tick = (): void => {
    clearTimeout(timer);
    timer = setTimeout(tick, MINUTE - (Date.now() % MINUTE));
    const now = Math.floor(Date.now() / MINUTE);
    if (now === minute) return;
    minute = now;
    for (const tell of listeners) tell();
  };
  const release = appState.watch((phase) => phase === 'active' && tick());
  tick();
  return () => {
    clearTimeout(timer);
    release();
  };
}

function subscribe(tell: () => void): () => void {
  listeners.add(tell);
  end ??= begin();
  return () => {
    listeners.delete(tell);
    if (listeners.size > 0) return;
    end?.();
    end = null;
  };
}

/** The beginning of the minute, in milliseconds. */
export const useMinute = (): number => useSyncExternalStore(subscribe, read, read) * MINUTE;
