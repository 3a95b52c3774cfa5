/** What a programme says of its places. */
import type { ProgrammePart } from './programme';

const WITHOUT_OWN_PLACES: ReadonlySet<string> = new Set(['aerolune']);

export const placeRules: ProgrammePart = (key) =>
  WITHOUT_OWN_PLACES.has(key) ? { options: { noCustomPlace: true } } : {};
