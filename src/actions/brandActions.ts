/**
 * Actions that a brand has put together, behind a widget or an offer. The person's tap makes them the brand's word, never
 * the product's: they reach as far as the brand's page would, and are told who has tapped.
 */
import type { PlainObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import type { Person } from '@/data/records/person/person';
import { type Asker, askedBy } from './asker';

/** What a brand has left somewhere for later. No page of it stands behind that, on which people see what they order. */
export const wordOfBrand = (masterId: string): Asker => ({ page: masterId, isKept: true });

export const inNameOfBrand = (
  masterId: string,
  actions: readonly PlainObject[],
  person: Person | null | undefined,
): PlainObject[] =>
  actions.map((action) => askedBy(wordOfBrand(masterId), renderObject(action, { person }) as PlainObject));
