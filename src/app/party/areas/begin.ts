import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { type Lifetime, runAll } from '../../services/lifetime';
import type { Area, Beginnings, Mode } from './area';
import { areas } from './list';

const log = logger('areas');

export interface ModeStart extends Pick<Mode, 'isReinstall' | 'isNewSignIn'> {
  /** What begins ends with it. */
  readonly lifetime: Lifetime;
}

type Moment = Exclude<keyof Beginnings, 'beforeServices'>;
type BeginOne = (beginnings: Beginnings, mode: Mode) => ReturnType<NonNullable<Beginnings[Moment]>>;

async function begin({ lifetime, isReinstall, isNewSignIn }: ModeStart, beginOne: BeginOne): Promise<void> {
  if (lifetime.isOver) return;
  const mode: Mode = { signal: lifetime.signal, isReinstall, isNewSignIn };
  const tryOne = async ([name, area]: (typeof areas)[number]): Promise<void> => {
    try {
      const end = area.begin && (await beginOne(area.begin, mode));
      if (end) lifetime.atEnd(end);
    } catch (cause) {
      log.warn('An area could not begin', { name }, cause);
    }
  };
  await Promise.all(areas.map(tryOne));
}

/** Settles when every area has begun, or has failed to. Never fails, and begins nothing in a mode that is over. */
export const beginAreas = (moment: Moment, start: ModeStart, services: PartyServices): Promise<void> =>
  begin(start, (beginnings, mode) => beginnings[moment]?.(services, mode));

export const beginBeforeServices = (start: ModeStart): Promise<void> =>
  begin(start, (beginnings, mode) => beginnings.beforeServices?.(mode));

/** One after the other, whatever becomes of the others; then fails with the first failure. */
export const tellAreas = (tell: (area: Area) => unknown): Promise<void> =>
  runAll(
    areas.map(
      ([, area]) =>
        () =>
          tell(area),
    ),
  );
