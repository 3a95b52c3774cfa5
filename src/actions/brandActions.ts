/**
 * Actions that a brand has put together, behind a widget or an offer. The person's tap makes them the brand's word, never
 * the product's: they reach as far as the brand's page would, and are told who has tapped.
 */
import type { PlainObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { type Asker, askedBy } from './asker';
import { isWanted, speakerNameOf } from './command/consent';

/** What a brand has left somewhere for later. No page of it stands behind that, on which people see what they order. */
export const wordOfBrand = (masterId: string): Asker => ({ page: masterId, isKept: true });

export const inNameOfBrand = (
  masterId: string,
  actions: readonly PlainObject[],
  person: Person | null | undefined,
): PlainObject[] =>
  actions.map((action) => askedBy(wordOfBrand(masterId), renderObject(action, { person }) as PlainObject));

/** For whoever a link has led to a brand's button, and who hasn't tapped it: a yes is as good as that. */
export const isTapWanted = (
  button: string,
  program: CardMaster,
  emit: (event: string, request: PlainObject) => void,
): Promise<boolean> =>
  isWanted(
    { title: button },
    (event, request) =>
      new Promise((onResult) => emit(event, { ...request, speaker: speakerNameOf(program), onResult })),
  );
