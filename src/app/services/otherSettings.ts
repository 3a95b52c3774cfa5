import { logger } from '@/core/log/logger';
import type { SettingsService } from '@/settings/service/settingsService';

const log = logger('settings');

/**
 * Loads what no start waits for. The app's own section comes from the database, and is complete
 * when this returns.
 */
export function loadOtherSettings({ ensureDeveloper, ensureDiscover, ensureApp }: SettingsService): void {
  const load = async (section: () => Promise<unknown>): Promise<void> => {
    try {
      await section();
    } catch (cause) {
      log.warn('Deferred settings load failed', {}, cause);
    }
  };
  for (const section of [ensureDeveloper, ensureDiscover, ensureApp]) void load(section);
}
