/** What a programme says of its places. */
import type { PlainObject } from '@/core/util/objects';
import { worldId } from '../ids';
import type { ProgrammePart } from './programme';

const WITHOUT_OWN_PLACES: ReadonlySet<string> = new Set(['aerolune']);

/** Where people check in by themselves, without a code or a tag. */
const FRONT_DESKS: Readonly<Record<string, string>> = { driftline: 'Tiong Bahru' };

const location = (action: string, data: PlainObject) => ({ actions: [{ object: 'location', action, data }] });

export const placeRules: ProgrammePart = (key) => {
  const desk = FRONT_DESKS[key];
  const placeId = desk && worldId('place', key, desk);
  return {
    ...(WITHOUT_OWN_PLACES.has(key) && { options: { noCustomPlace: true } }),
    ...(placeId && {
      widgets: [
        {
          kind: 'checkin',
          param: { checkIn: location('checkin', { placeId, ttl: 240 }), checkOut: location('removespot', { placeId }) },
        },
      ],
    }),
  };
};
