import { getCountryName } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isValidTimezone } from '@/core/time/timeZone';
import { getText } from '@/core/util/objects';
import { useRecord } from '@/data/hooks/recordHooks';
import type { Offer } from '@/data/records/offers/offer';
import type { Place } from '@/data/records/places/place';
import { placeIdOf } from '../redemption/places';

interface VenueZone {
  readonly name: string;
  /** Where that is; only when the phone's clock shows another time there. */
  readonly place?: string;
}

/** The clock at the venue, where the phone knows it. */
function useVenueZone(placeId: string | undefined, time: Date | null): VenueZone | undefined {
  const { currentLanguage } = useTranslation();
  const { locale } = useRecord<Place>('Place', placeId, ['locale']) ?? {};
  const name = getText(locale, 'timeZone');
  if (!name || !time || !isValidTimezone(name)) return undefined;
  if (formatDateTime(time).utcOffset() === formatDateTime(time).tz(name).utcOffset()) return { name };
  const country = getText(locale, 'country');
  const city = name.slice(name.lastIndexOf('/') + 1).replaceAll('_', ' ');
  return { name, place: (country && getCountryName(country, currentLanguage)) || city };
}

interface EventTime {
  /** To write the date by. */
  readonly at: ReturnType<typeof formatDateTime>;
  readonly time: string;
}

/** When a ticket's event begins, by the clock of its venue wherever it is written. */
export function useEventTime(ticket: Offer, pattern = 'LT'): EventTime | null {
  const { t } = useTranslation();
  const zone = useVenueZone(placeIdOf(ticket), ticket.startTime);
  if (!ticket.startTime) return null;
  const here = formatDateTime(ticket.startTime);
  const at = zone ? here.tz(zone.name) : here;
  const time = at.format(pattern);
  return { at, time: zone?.place ? t('ticket.front.venueTime', { time, place: zone.place }) : time };
}
