/** Where somebody didn't want a place of their own, so that nobody asks again at once or at the same spot. */
import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { isObject } from '@/core/util/objects';
import type { Position } from '@/location/types';

const REFUSED_AT = 'custom-place-refuse-time';
const POSITIONS = 'custom-place-dnd-positions';
const HISTORY = 'custom-place-prompt-history';
const MOST_POSITIONS = 100;
const MOST_HISTORY = 50;
const log = logger('PlaceService');

interface Prompt {
  readonly position: Position;
  readonly timestamp: number;
  readonly action: 'refused';
}

const read = <Entry>(key: string): Entry[] => {
  const list: unknown = JSON.parse(cacheStorage.getString(key) || '[]');
  return Array.isArray(list) ? list.filter(isObject).map((entry) => entry as Entry) : [];
};

/** The oldest make room. What can't be read any more is begun anew. */
function add<Entry>(key: string, entry: Entry, most: number, warning: string): void {
  try {
    cacheStorage.set(key, JSON.stringify([...read<Entry>(key), entry].slice(-most)));
  } catch (cause) {
    log.warn(warning, {}, cause);
    cacheStorage.delete(key);
  }
}

export const setRefuseTime = (time: number): void => cacheStorage.set(REFUSED_AT, time);

export const addDNDPosition = (position: Position): void =>
  add(POSITIONS, position, MOST_POSITIONS, 'Adding DND position failed');

export const addPromptHistory = (position: Position, action: Prompt['action']): void =>
  add<Prompt>(HISTORY, { position, timestamp: Date.now(), action }, MOST_HISTORY, 'Adding prompt history failed');

export function getPromptFatigueState() {
  try {
    return {
      lastRefuseTime: cacheStorage.getNumber(REFUSED_AT) ?? 0,
      dndPositions: read<Position>(POSITIONS),
      promptHistory: read<Prompt>(HISTORY),
    };
  } catch (cause) {
    log.warn('Getting prompt fatigue state failed', {}, cause);
    return { lastRefuseTime: 0, dndPositions: [], promptHistory: [] };
  }
}

/** The store stays with the phone; these positions are a person's. */
export function forgetOffers(): void {
  for (const key of [REFUSED_AT, POSITIONS, HISTORY]) cacheStorage.delete(key);
}
