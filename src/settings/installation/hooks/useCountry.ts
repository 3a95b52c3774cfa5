import { useEffect, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { getCountry } from '@/core/locale/locale';

/** The current country's code; follows the person abroad. */
export function useCountry(): string {
  const [country, setCountry] = useState(getCountry);
  // It may have changed between drawing and subscribing.
  useEffect(() => setCountry(getCountry()), []);
  useEventSubscription(Events.LOCATION_COUNTRY_CHANGED, ({ country: next }) => setCountry(next));
  return country;
}
