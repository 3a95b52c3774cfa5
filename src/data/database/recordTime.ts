/**
 * The time as far as the records go: it moves on when one of them begins, ends or has served its time. Queries that
 * depend on the time ask for it and are asked anew then, so that all that is on the screen changes together.
 */
import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';
import type { Database } from '@/platform/database/types';

const MOMENTS = ['activeTime', 'startTime', 'endTime', 'purgeTime'];
const TYPES = ['Card', 'Offer', 'Reward', 'Message'];
/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;
/** Between the first look at the time and following it. */
const MOUNTING_MS = 1000;

interface RecordTime {
  readonly now: () => Date;
  /** Returns what ends it. */
  readonly follow: (onChange: () => void) => () => void;
}

/** When the next record of the type begins or ends. */
function findNext(database: Database, type: string, now: Date): number {
  const declared = database.schema.find(({ name }) => name === type)?.properties ?? {};
  const ahead = MOMENTS.filter((moment) => moment in declared).flatMap((moment) => {
    const [next] = database.objects<Record<string, Date>>(type).filtered(`${moment} >= $0`, now).sorted(moment);
    return next?.[moment]?.getTime() ?? [];
  });
  return Math.min(...ahead);
}

function createRecordTime(database: Database): RecordTime {
  const followers = new Set<() => void>();
  const ahead = new Map<string, number>();
  const changed = new Set<string>();
  let now = new Date();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let cancelLook: (() => void) | undefined;

  function look(): void {
    cancelLook = undefined;
    if (database.isClosed) return;
    for (const type of changed) ahead.set(type, findNext(database, type, now));
    changed.clear();
    wait();
  }
  function wait(): void {
    clearTimeout(timer);
    const next = Math.min(...ahead.values());
    // What ends in this very moment still counts in it. And the phone's clock can be corrected.
    if (next < Date.now() || now.getTime() > Date.now()) move();
    else if (Number.isFinite(next)) timer = setTimeout(wait, Math.min(next - Date.now() + 1, LONGEST_WAIT_MS));
  }
  function move(): void {
    now = new Date();
    note(new Set(TYPES));
    for (const follower of [...followers]) follower();
  }
  function note(types: ReadonlySet<string>): void {
    for (const type of TYPES) if (types.has(type)) changed.add(type);
    // Synchronisation writes many records one after the other.
    if (changed.size > 0) cancelLook ??= clock.whenIdle(look);
  }

  function begin(): () => void {
    note(new Set(TYPES));
    database.addChangeListener(note);
    const stopWatching = appState.watch((phase) => phase === 'active' && wait());
    return () => {
      database.removeChangeListener(note);
      stopWatching();
      clearTimeout(timer);
      cancelLook?.();
      cancelLook = undefined;
    };
  }

  let end: (() => void) | undefined;
  return {
    now: () => {
      // It has not moved while nobody followed.
      if (followers.size === 0 && Math.abs(Date.now() - now.getTime()) > MOUNTING_MS) now = new Date();
      return now;
    },
    follow: (onChange) => {
      // A function of its own for each call: two components can follow with the same one, and a set would keep it once.
      const follower = () => onChange();
      followers.add(follower);
      end ??= begin();
      return () => {
        followers.delete(follower);
        if (followers.size > 0) return;
        end?.();
        end = undefined;
      };
    },
  };
}

const times = new WeakMap<Database, RecordTime>();

export function recordTime(database: Database): RecordTime {
  const time = times.get(database) ?? createRecordTime(database);
  times.set(database, time);
  return time;
}
