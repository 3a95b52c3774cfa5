import { appMeetsMinVersion, getCurrentAppVersion } from '@/core/version/compareVersions';

type Time = Date | string | number | null;

export interface ActionTiming {
  startTime?: Time;
  endTime?: Time;
  minAppVersion?: string | null;
}

/** Codes and tags carry times as numbers, too, which may have become texts on the way. */
const timeOf = (time: NonNullable<Time>): number =>
  new Date(typeof time === 'string' && /^\d+$/.test(time) ? Number(time) : time).getTime();

/** Fails for what is not valid yet or any more, and for what this version of the app can't do. */
export function validateActionTiming({ startTime, endTime, minAppVersion }: ActionTiming, now = new Date()): void {
  if (startTime && timeOf(startTime) > now.getTime()) throw new Error('Action not started yet');
  if (endTime && timeOf(endTime) < now.getTime()) throw new Error('Action has ended');
  if (!minAppVersion || appMeetsMinVersion(minAppVersion)) return;
  throw new Error(
    `App update required. Current version ${getCurrentAppVersion()} is below minimum required version ${minAppVersion}`,
  );
}
