import { getCountryName } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isValidTimezone } from '@/core/time/timeZone';
import { getText } from '@/core/util/objects';
import { useRecord } from '@/data/hooks/recordHooks';
import type { Place } from '@/data/records/places/place';

interface VenueZone {
  readonly name: string;
  /** Where that is; only when the phone's clock shows another time there. */
  readonly place?: string;
}

/** The clock at the venue, where the phone knows it. */
export function useVenueZone(placeId: string | undefined, time: Date | null): VenueZone | undefined {
  const { currentLanguage } = useTranslation();
  const { locale } = useRecord<Place>('Place', placeId, ['locale']) ?? {};
  const name = getText(locale, 'timeZone');
  if (!name || !time || !isValidTimezone(name)) return undefined;
  if (formatDateTime(time).utcOffset() === formatDateTime(time).tz(name).utcOffset()) return { name };
  const country = getText(locale, 'country');
  const city = name.slice(name.lastIndexOf('/') + 1).replaceAll('_', ' ');
  return { name, place: (country && getCountryName(country, currentLanguage)) || city };
}
