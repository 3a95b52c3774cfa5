import { useCallback, useEffect, useRef, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { Distances } from '@/cards/categories/usage';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { whenIdle } from '@/core/util/idle';
import type { Position } from '@/location/types';
import { MorphPhase, morphContext } from '@/shared/ui/morph/context';
import { measureNearestPlaces } from './nearestPlaces';

const NONE: Distances = new Map();

/**
 * How far the nearest store of each card is.
 *
 * Nothing is measured while a card flies or is about to land: a new order would move its row away
 * under it. What was asked for meanwhile is measured afterwards.
 */
export function useCardDistanceMap(
  cards: ReadonlyArray<{ readonly id: string }>,
  position: Position | null,
): Distances {
  const [distances, setDistances] = useState(NONE);
  const latestRun = useRef(0);
  const isDue = useRef(false);
  const pauses = useRef(new Set<'flight' | 'landing'>());
  const cardIds = cards.map(({ id }) => id).join();

  const measure = useCallback(async () => {
    latestRun.current += 1;
    const run = latestRun.current;
    isDue.current = position !== null;
    if (!position) return setDistances(NONE);
    if (pauses.current.size > 0) return;
    const next = await measureNearestPlaces(cardIds.split(',').filter(Boolean), position);
    if (run !== latestRun.current) return;
    isDue.current = false;
    setDistances(next);
  }, [cardIds, position]);

  useEffect(() => whenIdle(() => void measure()), [measure]);
  useEffect(
    () => () => {
      latestRun.current += 1;
    },
    [],
  );

  const pause = useCallback((reason: 'flight' | 'landing') => {
    pauses.current.add(reason);
    latestRun.current += 1;
  }, []);
  const resume = useCallback(
    (reason: 'flight' | 'landing') => {
      pauses.current.delete(reason);
      if (isDue.current) void measure();
    },
    [measure],
  );

  useAnimatedReaction(
    () => morphContext.value.phase !== MorphPhase.IDLE,
    (isFlying, before) => {
      if (isFlying !== (before ?? false)) scheduleOnRN(isFlying ? pause : resume, 'flight');
    },
    [pause, resume],
  );
  useEventSubscriptions(
    [
      { event: Events.PROXIMITY_DATA_CHANGED, handler: () => void measure() },
      { event: Events.UI_CARD_LANDING_PREP_STARTED, handler: () => pause('landing') },
      { event: Events.UI_MORPH_COMPLETED, handler: () => resume('landing') },
      // Not every new card lands with a flight.
      { event: Events.CARD_ADD_COMPLETED, handler: () => resume('landing') },
    ],
    [measure, pause, resume],
  );
  return distances;
}
