/** People have several phones, and each sells what the others may have paid for a moment ago. */
import { getPartyServices } from '@/core/services';
import { isDoneWithin } from '@/core/util/timing';
import { syncNow } from '../services/syncNow';
import { SaleRefusal, SaleRefused } from './refusals';

const PATIENCE_MS = 3000;

interface Sold {
  readonly masterId: string;
  /** The card that is paid for, renewed or upgraded. */
  readonly cardId?: string;
}

async function readPayments({ masterId, cardId }: Sold): Promise<string> {
  const { cardRepository } = getPartyServices();
  const target = cardId ? await cardRepository.findById(cardId) : null;
  const cards = [...(await cardRepository.findByMasterId(masterId)), ...(target ? [target] : [])];
  return JSON.stringify(cards.map(({ id, when }) => [id, when?.paid ?? null]));
}

/** Refuses what turns out to be paid by now. The screens below draw what has come in. */
export async function requireUnpaid(sold: Sold): Promise<void> {
  const before = await readPayments(sold);
  await isDoneWithin(PATIENCE_MS, syncNow('Card'));
  if ((await readPayments(sold)) !== before) throw new SaleRefused(SaleRefusal.PAID_ELSEWHERE);
}
