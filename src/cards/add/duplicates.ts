/** Finds the card that somebody is about to add a second time. */
import { getPartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { comparableNumber } from '../records/cardRepository';

interface NewCardFacts {
  readonly masterId: string;
  readonly personId: string;
  readonly barcode?: string | null;
  readonly number?: string | null;
  /** The name that the person gives a card without a brand. */
  readonly cardName?: unknown;
}

export interface Duplicate<T = Card> {
  readonly card: T;
  readonly field: 'barcode' | 'number';
}

const normalizeCustomCardName = (name: unknown): string => (typeof name === 'string' ? name.trim() : '');

type NamedCard = Pick<Card, 'personId' | 'number' | 'formData'>;

/** Cards without a brand share one program, so only the name and the number together tell them apart. */
export function findCustomCardDuplicate<T extends NamedCard>(
  cards: readonly T[],
  personId: string,
  cardNumber: string | null | undefined,
  cardName: unknown,
): T | null {
  const name = normalizeCustomCardName(cardName);
  if (!cardNumber || !name) return null;
  const wanted = comparableNumber(cardNumber);
  const isSame = (card: T): boolean =>
    card.personId === personId &&
    typeof card.number === 'string' &&
    comparableNumber(card.number) === wanted &&
    normalizeCustomCardName(getText(card.formData, 'cardName')) === name;
  return cards.find(isSame) ?? null;
}

export async function checkForDuplicate(facts: NewCardFacts): Promise<Duplicate | null> {
  const { masterId, personId, barcode, number, cardName } = facts;
  const { cardRepository } = getPartyServices();
  if (isCustomCard(masterId)) {
    const card = findCustomCardDuplicate(await cardRepository.findByMasterId(masterId), personId, number, cardName);
    return card && { card, field: 'number' };
  }
  const byBarcode = barcode ? await cardRepository.findByBarcode(barcode, personId, masterId) : null;
  if (byBarcode) return { card: byBarcode, field: 'barcode' };
  const byNumber = number ? await cardRepository.findByNumber(number, personId, masterId) : null;
  return byNumber && { card: byNumber, field: 'number' };
}
