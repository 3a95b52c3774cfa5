import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Place } from '@/data/records/places/place';
import { getOpeningStatus, getOpeningStatusTextWithDay, type OpeningStatus } from '../openingHours';
import { useMinute } from './useMinute';

/** Whether a place is open now, as long as it is on screen, and how to say it; no text for a place without hours. */
export function useOpeningText(place: Place): { readonly status: OpeningStatus; readonly text?: string } {
  const { t } = useTranslation();
  const now = useMinute();
  return useMemo(() => {
    const status = getOpeningStatus(place, { checkDate: new Date(now) });
    const words = getOpeningStatusTextWithDay(status);
    return { status, text: words && t(words.key, { ...words.params }) };
  }, [place, now, t]);
}
