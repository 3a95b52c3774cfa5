/** Reads the number of a card from the person's photo of it, so that nobody has to type it. */
import { BarcodeType, normalizeBarcodeTypeEnum } from '@/core/barcodes/barcodeTypes';
import { isBarcode } from '@/core/barcodes/values';
import { logger } from '@/core/log/logger';
import { generateId } from '@/core/util/ids';
import { getField } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { getCodeScanner, type ScannedCode } from '@/forms/codeScanner';
import { type ScannedCardNumber, toCardNumber } from '@/forms/scannedCardNumber';
import { files } from '@/platform/files';
import { pictures } from '@/platform/pictures';
import type { EditedCardImage } from '../face/images';

const log = logger('photoCodes');

type NumberRules = Pick<CardMaster, 'barcodeTypes' | 'barcodePatterns' | 'numberPatterns' | 'numberFormats'>;

/** No reader of still pictures knows these. */
const UNREADABLE: ReadonlySet<string> = new Set([
  BarcodeType.NONE,
  BarcodeType.DATABAR,
  BarcodeType.DATABARLIMITED,
  BarcodeType.DATABARSTACKED,
  BarcodeType.DATABAREXP,
]);

const getSupportedBarcodeTypes = ({ barcodeTypes }: Pick<NumberRules, 'barcodeTypes'>): BarcodeType[] =>
  barcodeTypes.map(normalizeBarcodeTypeEnum).filter((type) => !UNREADABLE.has(type));

/** The part that the person cut out, drawn anew from the photo: the face shows a smaller picture. */
async function drawCutOut({ originalUri, cropData }: EditedCardImage): Promise<string> {
  const { width, height } = cropData.size;
  const folder = `${files.cachesPath}/custom-card-scan`;
  const path = `${folder}/${generateId()}.jpg`;
  await files.makeFolder(folder);
  await pictures.draw({
    source: originalUri,
    path,
    size: { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) },
    centre: {
      x: (getField(cropData, 'offset.x', 'number') ?? 0) + width / 2,
      y: (getField(cropData, 'offset.y', 'number') ?? 0) + height / 2,
    },
    rotate: getField(cropData, 'rotate', 'number') ?? 0,
    format: 'jpeg',
  });
  return path;
}

async function readCutOut(photo: EditedCardImage, preferredTypes: readonly string[]): Promise<ScannedCode | null> {
  let path: string | undefined;
  try {
    path = await drawCutOut(photo);
    return (await getCodeScanner().readPicture?.(files.toUri(path), preferredTypes)) ?? null;
  } catch (cause) {
    log.debug('The cut-out could not be read', {}, cause);
    return null;
  } finally {
    if (path) void files.delete(path).catch(() => undefined);
  }
}

/** Null when there is no code, or none that a card could have. */
export async function scanCustomImageForCardNumber(
  photo: EditedCardImage,
  master: NumberRules,
): Promise<ScannedCardNumber | null> {
  const { readPicture } = getCodeScanner();
  if (!readPicture) return null;
  const preferredTypes = getSupportedBarcodeTypes(master);
  const code = (await readCutOut(photo, preferredTypes)) ?? (await readPicture(photo.uri, preferredTypes));
  return code && isBarcode(code.value) ? toCardNumber(code, master) : null;
}
