/** Asks about whatever looks wrong with a card that was typed in, then stores it, once. */
import { logger } from '@/core/log/logger';
import { getField, getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { getCodeScanner } from '@/forms/codeScanner';
import { type ScannedCardNumber, toCardNumber } from '@/forms/scannedCardNumber';
import { getCardDisplayName } from '../cardNames';
import { progressCard } from '../flow/progressCard';
import { askAboutDuplicate, askForBarcode, confirmNoNumber } from '../formScreen/questions';
import { queueCustomCardImageUpload } from '../images/photoUploads';
import { checkForDuplicate } from './duplicates';
import { createCard, mergeIntoCard, type TypedCard } from './storeCard';

const log = logger('CardAddScreen');

export interface StoredCard {
  readonly card: Card;
  /** It went into a card that was there already. */
  readonly isMerged: boolean;
}

async function scanNumber(master: CardMaster): Promise<ScannedCardNumber | null> {
  const scanner = getCodeScanner();
  if (!(await scanner.mayOpen())) return null;
  const code = await scanner.scan({ preferredTypes: [...master.barcodeTypes] });
  return code && toCardNumber(code, master);
}

/** What a new card still needs. The card is there already, whatever becomes of this. */
async function finish(card: Card, { face }: TypedCard): Promise<void> {
  try {
    if (face.photo) queueCustomCardImageUpload(card.id, face.photo);
    if (card.flow?.steps?.length) await progressCard(card.id);
  } catch (cause) {
    log.warn('A new card is not complete', { cardId: card.id }, cause);
  }
}

/** Null when nothing was stored: the person thought better of it, or a scan gave a number to look at first. */
export async function addTypedCard(
  typed: TypedCard,
  fillIn: (number: ScannedCardNumber) => void,
): Promise<StoredCard | null> {
  const { master, personId, values } = typed;
  const [number, barcode] = [getText(values, 'cardNumber.number'), getText(values, 'cardNumber.barcode')];
  if (number && !barcode && getField(values, 'cardNumber.scan', 'flag') !== true) {
    const answer = await askForBarcode();
    const scanned = answer === 'scan' ? await scanNumber(master) : null;
    if (scanned) fillIn(scanned);
    if (answer !== 'save') return null;
  }

  const { cardName } = values;
  const duplicate = await checkForDuplicate({ masterId: master.id, personId, barcode, number, cardName });
  if (duplicate) {
    const { card, field } = duplicate;
    const answer = await askAboutDuplicate(getCardDisplayName(card, master), field);
    if (answer === 'cancel') return null;
    if (answer === 'merge') {
      return { card: await mergeIntoCard(card, typed), isMerged: true };
    }
  }
  if (!number && !barcode && !(await confirmNoNumber())) return null;

  const card = await createCard(typed);
  await finish(card, typed);
  return { card, isMerged: false };
}
