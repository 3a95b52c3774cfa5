/**
 * The hosts of the backend: for each group a primary one and its fallbacks, in order, and which
 * of them is in use. A group only moves forward, one step for each host that failed, and stays on
 * its last one until it is put back; so a dead backend is not asked in circles.
 */
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { isObject, type PlainObject } from '@/core/util/objects';

export type HostGroup = 'orvik' | 'crm' | 'staff';

const log = logger('SettingsService');

const DEFAULTS = BASE_SETTINGS.APIs.host;

export class HostPools {
  private readonly indexes = new Map<HostGroup, number>();

  /** `readHosts` gives the hosts of the current settings. */
  constructor(private readonly readHosts: () => unknown) {}

  pool(group: HostGroup): string[] {
    const hosts = this.readHosts();
    const current: PlainObject = isObject(hosts) ? hosts : DEFAULTS;
    const fallbacks = current[`${group}Fallbacks`];
    const candidates: unknown[] = [
      typeof current[group] === 'string' && current[group] ? current[group] : DEFAULTS[group],
      ...(Array.isArray(fallbacks) ? fallbacks : DEFAULTS[`${group}Fallbacks`]),
    ];
    const valid = candidates.filter((host, index): host is string => {
      if (typeof host !== 'string' || !host) return false;
      if (/^https?:\/\//.test(host)) return true;
      log.warn('settings.host.invalid', { group, index, host });
      return false;
    });
    return valid.length ? valid : [DEFAULTS[group]];
  }

  active(group: HostGroup): { host: string; index: number } {
    const [primary = DEFAULTS[group], ...fallbacks] = this.pool(group);
    const index = this.indexes.get(group) ?? 0;
    return { host: fallbacks[index - 1] ?? primary, index };
  }

  /** `observed` is the index that the failed request had read. True when another host is worth a try. */
  failover(group: HostGroup, observed: number): boolean {
    const { length } = this.pool(group);
    if (length <= 1) return false;
    const index = this.indexes.get(group) ?? 0;
    // Another request that failed on the same host has moved the group already.
    if (index !== observed) return true;
    const next = (index + 1) % length;
    if (next === 0) return false;
    this.indexes.set(group, next);
    return true;
  }

  reset(): void {
    this.indexes.clear();
  }
}
