import { readTime } from '@/core/time/readTime';
import { appMeetsMinVersion, getCurrentAppVersion } from '@/core/version/compareVersions';

type Time = Date | string | number | null;

export interface ActionTiming {
  startTime?: Time;
  endTime?: Time;
  minAppVersion?: string | null;
}

/** Fails for what is not valid yet or any more, and for what this version of the app can't do. */
export function validateActionTiming({ startTime, endTime, minAppVersion }: ActionTiming, now = new Date()): void {
  if (startTime && readTime(startTime) > now.getTime()) throw new Error('Action not started yet');
  if (endTime && readTime(endTime) < now.getTime()) throw new Error('Action has ended');
  if (!minAppVersion || appMeetsMinVersion(minAppVersion)) return;
  throw new Error(
    `App update required. Current version ${getCurrentAppVersion()} is below minimum required version ${minAppVersion}`,
  );
}
