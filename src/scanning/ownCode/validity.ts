import { AppError, Source } from '@/core/errors/appError';
import { App, Service } from '@/core/errors/codes';
import { getCurrentAppVersion, isVersionBelow } from '@/core/version/compareVersions';
import type { OrvikCodePayload } from '../ownCodes';

const outOfPeriod = (message: string, details: Readonly<Record<string, string>>): AppError =>
  new AppError({
    code: Service.ORVIK_CODE.ORVIKCODE_INVALID_PERIOD,
    message,
    details: { ...details },
    source: Source.VALIDATION,
  });

export function validateTiming({ startTime, endTime }: OrvikCodePayload): void {
  const now = new Date();
  if (startTime && startTime > now) throw outOfPeriod('Action not started yet', { startTime: startTime.toISOString() });
  if (endTime && endTime < now) throw outOfPeriod('Action has ended', { endTime: endTime.toISOString() });
}

export function validateVersion({ minAppVersion }: OrvikCodePayload): void {
  const currentVersion = getCurrentAppVersion();
  if (!minAppVersion || !isVersionBelow(currentVersion, minAppVersion)) return;
  throw new AppError({
    code: App.APP_UPGRADE_REQUIRED,
    message: `App update required. Current version ${currentVersion} is below minimum required version ${minAppVersion}`,
    details: { currentVersion, minVersion: minAppVersion },
    source: Source.VALIDATION,
  });
}
