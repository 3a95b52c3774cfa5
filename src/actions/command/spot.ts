import type { PlainObject } from '@/core/util/objects';
import { asRead, type CommandData, listIn, numberIn, recordIn } from './data';

/** The spot that the data name, as check-ins take it: they refuse one whose numbers and lists are texts. */
export function spotIn(data: CommandData): PlainObject | undefined {
  const spot = recordIn(data, 'spot');
  return spot && asRead(spot, { ttl: numberIn, radius: numberIn, position: listIn });
}
