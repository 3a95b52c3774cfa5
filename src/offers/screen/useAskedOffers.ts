import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { indexOfPage, type Page } from '../lists/pages';
import { type ShownOffers, useShownOffers } from '../useShownOffers';

/** What a screen was opened with, and what is asked for later: of another kind, or newer than the screen. */
export function useAskedOffers(shown: ShownOffers, asked: string | undefined) {
  const [also, setAlso] = useState<readonly string[]>([]);
  const records = useShownOffers({ ...shown, also });
  const reach = (id: string): void => setAlso((known) => (known.includes(id) ? known : [...known, id]));
  if (asked && !also.includes(asked) && !records.some(({ id }) => id === asked)) reach(asked);
  return { records, reach };
}

/**
 * Whoever asks for something compares it with what the route names, and the screen hears of others only. So
 * the route names nothing any more once the person has gone on from there.
 */
export function useOpeningWish(
  name: 'offerId' | 'ticketId',
  asked: string | undefined,
  pages: readonly Page[],
  index: number,
): void {
  const navigation = useNavigation();
  const place = indexOfPage(pages, asked);
  const isOver = place >= 0 && place !== index;
  useEffect(() => {
    // What was to be done with the one asked for is not meant for others.
    if (isOver) navigation.setParams({ [name]: undefined, pendingRedemption: undefined } as never);
  }, [isOver, name, navigation]);
}
