import { type PersonKey, personId } from '../../tools/backend/world/people';
import type { Journey } from './journey';

/** What the backend knows of a person's cards of a programme. */
export const cardsOf = ({ backend }: Journey, person: PersonKey, masterId: string) =>
  backend.records
    .all('card')
    .flatMap(({ row, owner }) => (owner === personId(person) && row.masterId === masterId ? [row] : []));
