import { logger } from '@/core/log/logger';
import { getCurrentAppVersion, isValidVersion, isVersionBelow, parseVersion } from '@/core/version/compareVersions';

interface UpdateDecision {
  /** A forced one is below what the backend still serves. */
  type: 'force' | 'recommended';
  current: string;
  latest: string;
  minimum?: string;
}

const log = logger('UpdateCheck');

/** Null when there is nothing to tell the person: a newer patch alone is not worth a question. */
export function determineUpdateType(current: string, latest: string, minimum?: string): UpdateDecision | null {
  if (!isValidVersion(current) || !isValidVersion(latest)) {
    log.error('updateCheck.invalid.version', { current, latest });
    return null;
  }
  if (!isVersionBelow(current, latest)) return null;
  const versions = { current, latest, ...(minimum !== undefined && { minimum }) };
  if (minimum !== undefined && !isValidVersion(minimum)) log.warn('updateCheck.invalid.minimum', versions);
  else if (minimum !== undefined && isVersionBelow(current, minimum)) {
    log.info('updateCheck.force.belowMinimum', versions);
    return { type: 'force', ...versions };
  }
  const [installed, offered] = [parseVersion(current), parseVersion(latest)];
  const isPatch = offered.major === installed.major && offered.minor === installed.minor;
  log.info(isPatch ? 'updateCheck.patch.skip' : 'updateCheck.recommended', versions);
  return isPatch ? null : { type: 'recommended', ...versions };
}

export const checkForUpdates = (latestVersion: string, minimumVersion?: string): UpdateDecision | null =>
  determineUpdateType(getCurrentAppVersion(), latestVersion, minimumVersion);
