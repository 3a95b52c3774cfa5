/** Where a brand delivers, and for how much. */
import { matchesCondition } from '@/core/util/conditions';
import type { PlainObject } from '@/core/util/objects';
import type { Zone } from '../bagPolicy';

/** Cheapest first. Zones that name the country leave out those that name none. */
export function getMatchingZones(
  address: PlainObject,
  zones: readonly Zone[],
  countryCode: string | undefined,
): Zone[] {
  const ofCountry = zones.filter((zone) => zone.countryCode && zone.countryCode === countryCode);
  const candidates = ofCountry.length > 0 ? ofCountry : zones.filter((zone) => !zone.countryCode);
  return candidates
    .filter(({ qualifier }) => matchesCondition(qualifier, address))
    .sort((one, other) => (one.price ?? 0) - (other.price ?? 0));
}
