import { partOf } from '../../tools/backend/records';
import { iso } from '../../tools/backend/world/ids';
import { type PersonKey, personId } from '../../tools/backend/world/people';
import type { Journey } from './journey';

/** The person was told of all offers and tickets that they have: none of them comes up by itself. */
export function hasHeardAll({ backend: { records } }: Journey, person: PersonKey): void {
  for (const { id, when } of records.live('offer', personId(person))) {
    const heard = { ...partOf({ when }, 'when'), notified: iso(Date.now()) };
    records.put({ id, _model: 'offer', when: heard }, personId(person));
  }
}
