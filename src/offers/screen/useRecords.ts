import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { Page } from '../lists/pages';
import { type ShownOffers, useShownOffers } from '../useOfferInstances';

/** What a screen was opened with, and what is asked for later: of another kind, or newer than the screen. */
export function useRecords(shown: ShownOffers, asked: string | undefined) {
  const [also, setAlso] = useState<readonly string[]>([]);
  const records = useShownOffers({ ...shown, also });
  const reach = (id: string): void => setAlso((known) => (known.includes(id) ? known : [...known, id]));
  if (asked && !also.includes(asked) && !records.some(({ id }) => id === asked)) reach(asked);
  return { records, reach };
}

/** Whoever asks for something compares it with what the route names, to know whether the screen has to move. */
export function useNamedInRoute(name: 'offerId' | 'ticketId', page: Page | undefined, asked: string | undefined): void {
  const navigation = useNavigation();
  const isNamed = !page || (asked !== undefined && page.ids.includes(asked));
  const id = page?.id;
  useEffect(() => {
    // What was to be done with the one asked for is not meant for others.
    if (!isNamed) navigation.setParams({ [name]: id, pendingRedemption: undefined } as never);
  }, [isNamed, id, name, navigation]);
}
