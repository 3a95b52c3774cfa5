/**
 * What an app version may show or run. Three parts count and missing ones are 0; builds for
 * China carry a fourth (6.4.0.86) that marks the build and not a newer version.
 */
import compare from 'semver/functions/compare';
import { logger } from '@/core/log/logger';
import { deviceFacts } from '@/platform/device';

const log = logger('Version');

const VERSION = /^(\d+)(?:\.(\d+))?(?:\.(\d+))?(?:\.\d+)?(-[\da-z.-]+)?$/i;

function threeParts(version: string): string {
  const match = VERSION.exec(version.trim());
  if (!match) throw new TypeError(`Invalid version: ${version}`);
  const [, major, minor = '0', patch = '0', label = ''] = match;
  // Leading zeros mean nothing here, and Semantic Versioning refuses them.
  return `${Number(major)}.${Number(minor)}.${Number(patch)}${label}`;
}

/** Below 0 when `version` is the older one; throws for a text that is no version. */
const order = (version: string, other: string): number => compare(threeParts(version), threeParts(other));

export const getCurrentAppVersion = (): string => deviceFacts.appVersion;

export const meetsMinVersion = (version: string, min: string): boolean => order(version, min) >= 0;
export const isBelowMaxVersion = (version: string, max: string): boolean => order(version, max) <= 0;
export const isVersionBelow = (version: string, other: string): boolean => order(version, other) < 0;

export function isVersionInRange(version: string, min?: string | null, max?: string | null): boolean {
  if (min && !meetsMinVersion(version, min)) return false;
  return !max || isBelowMaxVersion(version, max);
}

/** An unreadable limit of the server locks nobody out. */
export function appMeetsMinVersion(min: string): boolean {
  try {
    return meetsMinVersion(getCurrentAppVersion(), min);
  } catch (cause) {
    log.warn('Invalid version comparison', { min }, cause);
    return true;
  }
}

export const appIsBelowMaxVersion = (max: string): boolean => isBelowMaxVersion(getCurrentAppVersion(), max);

export const isValidVersion = (text: string): boolean => VERSION.test(text.trim());

export function parseVersion(text: string): { major: number; minor: number; patch: number } {
  const [major = 0, minor = 0, patch = 0] = text.split('.').map((part) => Number.parseInt(part, 10) || 0);
  return { major, minor, patch };
}
