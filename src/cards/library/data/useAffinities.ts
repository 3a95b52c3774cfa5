/** How much the person cares for brands and categories, as it was worked out from what they do. */

import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getValue } from '@/core/util/objects';
import { clock } from '@/platform/clock';
import { scoresOf } from '@/settings/contexts/affinities';
import { ContextType } from '@/settings/contexts/vocabulary';
import {
  type Affinities,
  getBrandAffinities,
  getCategoryAffinities,
  setBrandAffinities,
  setCategoryAffinities,
} from '@/settings/installation/context';
import type { Taste } from '../ranking/affinity';

const NO_TASTE: Taste = { brandAffinities: {}, categoryAffinities: {} };
const log = logger('useAffinities');

const numberOf = (value: unknown): number => (typeof value === 'number' && !Number.isNaN(value) ? value : 0);

/** What is no number counts as 0. */
function areAffinitiesEqual(one: Affinities, other: Affinities): boolean {
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && numberOf(one[key]) === numberOf(other[key]))
  );
}

export const isSameTaste = (one: Taste, other: Taste): boolean =>
  areAffinitiesEqual(one.brandAffinities, other.brandAffinities) &&
  areAffinitiesEqual(one.categoryAffinities, other.categoryAffinities);

async function readTaste(personId: string): Promise<Taste> {
  const contexts = await getPartyServices().personRepository.getPersonContexts(personId);
  const dataOf = (type: ContextType) => contexts.find(({ contextType }) => contextType === type)?.contextData;
  return {
    categoryAffinities: scoresOf(getValue(dataOf(ContextType.CATEGORY), 'affinityScores')),
    brandAffinities: scoresOf(getValue(dataOf(ContextType.BRAND), 'brandAffinities')),
  };
}

/** Starts with what was known last time, so that nothing has to wait; read again whenever the screen has the focus. */
export function useAffinities(personId: string | undefined): Taste {
  const [taste, setTaste] = useState<Taste>(() => ({
    brandAffinities: getBrandAffinities(),
    categoryAffinities: getCategoryAffinities(),
  }));

  useFocusEffect(
    useCallback(() => {
      let isWanted = true;
      const refresh = async () => {
        const next = personId ? await readTaste(personId) : NO_TASTE;
        if (!isWanted) return;
        if (personId) {
          setCategoryAffinities(next.categoryAffinities);
          setBrandAffinities(next.brandAffinities);
        }
        setTaste((held) => (isSameTaste(held, next) ? held : next));
      };
      // The screen is drawn first.
      const cancel = clock.whenIdle(() => void refresh().catch((cause: unknown) => log.warn('Sync failed', {}, cause)));
      return () => {
        isWanted = false;
        cancel();
      };
    }, [personId]),
  );
  return taste;
}
