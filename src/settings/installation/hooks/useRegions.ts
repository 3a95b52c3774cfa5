import { useMemo, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { getRegions } from '../context';
import { useCountry } from './useCountry';

/** The countries whose brands are offered: those that the person chose, else the one they are in. */
export function useRegions(): readonly string[] {
  const country = useCountry();
  const [chosen, setChosen] = useState(getRegions);
  useEventSubscription(Events.SETTINGS_REGIONS_UPDATED, () => setChosen(getRegions()));
  return useMemo(() => (chosen.length > 0 ? chosen : [country]), [chosen, country]);
}
