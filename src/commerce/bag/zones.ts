/** Where a brand delivers, and for how much. */
import { matchesCondition } from '@/core/util/conditions';
import { getText, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import type { Zone } from '../policy/bagPolicy';

const conditionsOf = ({ qualifier }: Zone): PlainObject => {
  const conditions: unknown = typeof qualifier === 'string' ? JSON.parse(qualifier) : qualifier;
  return isObject(conditions) ? conditions : {};
};

/** Zones that name the country leave out those that name none. */
function zonesOf(countryCode: string | undefined, zones: readonly Zone[]): readonly Zone[] {
  const ofCountry = zones.filter((zone) => zone.countryCode && zone.countryCode === countryCode);
  return ofCountry.length > 0 ? ofCountry : zones.filter((zone) => !zone.countryCode);
}

/**
 * Whether the brand can deliver there at all, for addresses that are still typed: what one doesn't say yet is not held
 * against it. Of a whole address `getMatchingZones` says the same.
 */
export function validateZones(address: PlainObject, zones: readonly Zone[]): boolean {
  const isOpen = (zone: Zone): boolean => {
    const conditions = conditionsOf(zone);
    const [only = '$', ...others] = Object.keys(conditions);
    const isUnsaid = others.length === 0 && !only.startsWith('$') && !isFilled(address[only]);
    return isUnsaid || matchesCondition(conditions, address);
  };
  const country = getText(address, 'country');
  return zones.length === 0 || (country ? zonesOf(country, zones) : zones).some(isOpen);
}

/** Cheapest first. */
export function getMatchingZones(
  address: PlainObject,
  zones: readonly Zone[],
  countryCode: string | undefined,
): Zone[] {
  return zonesOf(countryCode, zones)
    .filter(({ qualifier }) => matchesCondition(qualifier, address))
    .sort((one, other) => (one.price ?? 0) - (other.price ?? 0));
}
