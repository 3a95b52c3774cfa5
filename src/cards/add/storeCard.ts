/** Writes a card that was typed in: as a new one, or into the one that the person has already. */
import { getPartyServices } from '@/core/services';
import { getText, type PlainObject } from '@/core/util/objects';
import { type Card, CardState } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import { cleanValues, WARNINGS_KEY } from '@/forms/values/formValues';
import { type FaceChange, getFaceFields, getFixedFields } from '../formScreen/cardValues';
import { queueCustomCardImageUpload } from '../images/photoUploads';

export interface TypedCard {
  readonly master: CardMaster;
  readonly personId: string;
  readonly values: Readonly<PlainObject>;
  readonly face: FaceChange;
}

const answersOf = ({ [WARNINGS_KEY]: _, ...answers }: Readonly<PlainObject>): PlainObject => answers;

export async function createCard({ master, personId, values, face }: TypedCard): Promise<Card> {
  const answers = answersOf(values);
  // Said also when it is empty: without it the card would get the name that new cards have.
  const displayName =
    getText(answers, 'displayName') || (isCustomCard(master.id) && getText(answers, 'cardName')) || '';
  const fields = {
    masterId: master.id,
    personId,
    state: CardState.ACTIVE,
    formData: cleanValues(answers, { keepEmptyStrings: true }),
    ...cleanValues(getFixedFields(answers, master.barcodeTypes)),
    displayName,
    ...getFaceFields(master, { ...face, imageIndex: face.imageIndex ?? 0 }),
  };
  // Synchronised when it has landed: until then the phone has enough to do.
  return getPartyServices().cardService.createCard(fields, { deferSync: true });
}

/** What was left empty says nothing about the card that is there. */
export async function mergeIntoCard(found: Card, { master, values, face }: TypedCard): Promise<Card> {
  const answers = cleanValues(answersOf(values));
  const replaced = found.image?.id;
  const card = await getPartyServices().cardService.updateCard(found.id, {
    ...cleanValues(getFixedFields(answers, master.barcodeTypes)),
    ...(Object.keys(answers).length > 0 && { formData: answers }),
    ...getFaceFields(master, face),
  });
  if (face.photo) queueCustomCardImageUpload(found.id, face.photo, { existingImageId: replaced });
  return card;
}
