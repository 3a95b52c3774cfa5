/** How far a card has come on its way to the person: a brand's own cards are registered, paid for, shared. */

import { findAwaited } from '@/cards/presentation/cardStep';
import { type BarcodeType, DEFAULT_BARCODE_TYPE, resolveBarcodeType } from '@/core/barcodes/barcodeTypes';
import { type Card, type CardFlow, isCardExpired, isCardHeld, stepAt } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard, StepType } from '@/data/records/cards/cardMaster';

type Given<T> = Partial<T> | null | undefined;

/** A card without steps of its own takes those that its card master has for new members. */
export function getCardFlowSteps(card: Given<Card>, master: Given<CardMaster>): readonly StepType[] {
  const own = card?.flow?.steps;
  return own?.length ? own : (master?.flows?.signup?.steps ?? []);
}

export function cardNeedsRegistration(card: Given<Card>, master: Given<CardMaster>): boolean {
  if (!card || !isManagedCard(master)) return false;
  return getCardFlowSteps(card, master).includes(StepType.REGISTER) && !card.when?.registered;
}

/** Cards that can't be used, or not before the person has accepted, registered or paid for them. */
export function computeNeedsAttention(card: Card, master: CardMaster): boolean {
  if (isCardExpired(card) || !isCardHeld(card) || findAwaited(card)) return true;
  return cardNeedsRegistration(card, master) && stepAt(card.flow ?? {}) !== StepType.DONE;
}

/** One step on; the last one stays. */
export function progressCardFlow({ steps, at }: CardFlow): CardFlow {
  const all = steps ?? [];
  return { steps: all, at: Math.min((at ?? 0) + 1, all.length - 1) };
}

/** The type to store with a card's code; nothing for a card without one. */
export function resolveCardBarcodeType(
  card: Partial<Pick<Card, 'barcode' | 'barcodeType'>>,
  allowedTypes: readonly string[],
): BarcodeType | undefined {
  return card.barcode ? (resolveBarcodeType(card.barcodeType, allowedTypes) ?? DEFAULT_BARCODE_TYPE) : undefined;
}
