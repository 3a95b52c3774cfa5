import type { Translate } from '@/core/i18n/translate';
import { parseDuration } from './hourMinute';

/** "45 minutes", "1 hour", "2 hours 5 minutes". */
export function humanizeDurationMinutes(total: number, t: Translate): string {
  const { hours, minutes: rest } = parseDuration(total);
  const [ofHours, ofRest] = [t('duration.hour', { count: hours }), t('duration.minute', { count: rest })];
  if (hours === 0) return ofRest;
  return rest === 0 ? ofHours : t('duration.hourMinute', { hours: ofHours, minutes: ofRest });
}
