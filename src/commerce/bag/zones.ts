/** Where a brand delivers, and for how much. */
import { matchesCondition } from '@/core/util/conditions';
import { isFilled, isObject, type PlainObject } from '@/core/util/objects';
import type { Zone } from '../bagPolicy';

const conditionsOf = ({ qualifier }: Zone): PlainObject => {
  const conditions: unknown = typeof qualifier === 'string' ? JSON.parse(qualifier) : qualifier;
  return isObject(conditions) ? conditions : {};
};

/** Whether the brand delivers there at all. What an address doesn't say yet is not held against it. */
export function validateZones(address: PlainObject, zones: readonly Zone[]): boolean {
  const isOpen = (zone: Zone): boolean => {
    const conditions = conditionsOf(zone);
    const [only = '$', ...others] = Object.keys(conditions);
    const isUnsaid = others.length === 0 && !only.startsWith('$') && !isFilled(address[only]);
    return isUnsaid || matchesCondition(conditions, address);
  };
  return zones.length === 0 || zones.some(isOpen);
}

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
