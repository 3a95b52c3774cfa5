/** When a code counts, and for which versions of the app. */
import { AppError, Source } from '@/core/errors/appError';
import { App, Service } from '@/core/errors/codes';
import { isAhead, isOver, type Period } from '@/core/time/period';
import { appMeetsMinVersion, getCurrentAppVersion } from '@/core/version/compareVersions';

const outOfPeriod = (message: string, { startTime, endTime }: Period): AppError =>
  new AppError({
    code: Service.ORVIK_CODE.ORVIKCODE_INVALID_PERIOD,
    message,
    details: { startTime, endTime },
    source: Source.VALIDATION,
  });

export function validateTiming(period: Period): void {
  if (isAhead(period.startTime)) throw outOfPeriod('Action not started yet', period);
  if (isOver(period.endTime)) throw outOfPeriod('Action has ended', period);
}

export function validateVersion({ minAppVersion }: { readonly minAppVersion?: string | null }): void {
  if (!minAppVersion || appMeetsMinVersion(minAppVersion)) return;
  const currentVersion = getCurrentAppVersion();
  throw new AppError({
    code: App.APP_UPGRADE_REQUIRED,
    message: `App update required. Current version ${currentVersion} is below minimum required version ${minAppVersion}`,
    details: { currentVersion, minVersion: minAppVersion },
    source: Source.VALIDATION,
  });
}
