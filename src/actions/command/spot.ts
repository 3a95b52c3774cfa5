import type { PlainObject } from '@/core/util/objects';
import { asRead, type CommandData, listIn, numberIn, recordIn } from './data';

/** A spot as check-ins take it: they refuse one whose numbers and lists are texts. */
export const readSpot = (spot: CommandData): PlainObject =>
  asRead(spot, { ttl: numberIn, radius: numberIn, position: listIn });

/** The one that the data name. */
export function spotIn(data: CommandData): PlainObject | undefined {
  const spot = recordIn(data, 'spot');
  return spot && readSpot(spot);
}
