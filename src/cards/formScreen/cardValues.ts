/** What a filled-in form means for the card: some values are the card's own fields, and all are kept as answers. */
import { parseValueToDate } from '@/core/time/dateValues';
import { getText, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { CardImage } from '@/data/records/cards/cardMasterParts';
import { isSameAnswer, WARNINGS_KEY } from '@/forms/values/formValues';
import { imageEditorResultToCustomImage } from '../face/images';
import { resolveCardBarcodeType } from '../flow/steps';
import type { PhotoChange } from '../images/useCardEditImage';

export interface FaceChange {
  /** Absent when the brand's picture stays. */
  readonly imageIndex?: number;
  readonly photo?: PhotoChange;
}

/** Those of the card's fields that the values speak of; null for one that was emptied. */
export function getFixedFields(values: Readonly<PlainObject>, barcodeTypes: readonly string[]): PlainObject {
  const fields: PlainObject = {};
  if ('cardNumber' in values) {
    const [number, barcode, barcodeType] = ['number', 'barcode', 'barcodeType'].map(
      (name) => getText(values.cardNumber, name) || null,
    );
    fields.number = number;
    fields.barcode = barcode;
    fields.barcodeType = resolveCardBarcodeType({ barcode, barcodeType }, barcodeTypes) ?? null;
  }
  if ('displayName' in values) fields.displayName = getText(values, 'displayName') ?? null;
  for (const name of ['startTime', 'endTime']) {
    if (name in values) fields[name] = parseValueToDate(values[name]);
  }
  return fields;
}

/** What the person changed. A value that was emptied is null: the stored one would otherwise stay. */
export function getChangedValues(values: Readonly<PlainObject>, initial: Readonly<PlainObject>): PlainObject {
  const changed = Object.entries(values).filter(
    ([name, value]) => name !== WARNINGS_KEY && !isSameAnswer(value, initial[name]),
  );
  return Object.fromEntries(changed.map(([name, value]) => [name, value ?? null]));
}

/** The picture of the brand as it is now, for the time when the brand has another one. */
function snapshotImage(master: Pick<CardMaster, 'images'>, index: number): Partial<CardImage> | undefined {
  const image = master.images[index];
  const front = image?.front || image?.thumbnail;
  if (!image || !front) return undefined;
  const { irregularShape, width, height, pHash, transparency } = image;
  return {
    front,
    thumbnail: image.thumbnail || front,
    irregularShape: irregularShape ?? false,
    width,
    height,
    pHash,
    transparency: transparency ?? false,
  };
}

/** What a save writes of the card's face: only what was chosen anew. */
export function getFaceFields(master: Pick<CardMaster, 'images'>, { imageIndex, photo }: FaceChange): PlainObject {
  const cardImage = imageIndex === undefined ? undefined : snapshotImage(master, imageIndex);
  return {
    ...(imageIndex !== undefined && { imageIndex }),
    ...(cardImage && { cardImage }),
    ...(photo !== undefined && {
      image: photo && imageEditorResultToCustomImage(photo),
      useCustomImage: photo !== null,
    }),
  };
}
