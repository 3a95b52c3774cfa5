/** What a card's program says about the bags of its cards. */
import { AppError } from '@/core/errors/appError';
import { SYSTEM } from '@/core/errors/codes';
import { getPartyServices } from '@/core/services';
import { getField, getValue, objectsIn } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { BagCurrency, Tax } from './bagRecord';

type Program = Pick<CardMaster, 'payments' | 'commerce'>;

export interface BagConfig {
  readonly currency: Partial<BagCurrency> | null;
  readonly taxIncluded: boolean;
  readonly taxes: readonly Tax[];
}

export const bagConfigOf = ({ payments, commerce }: Program): BagConfig => ({
  currency: getField(payments, 'currency', 'object') ?? null,
  taxIncluded: getField(commerce, 'taxIncluded', 'flag') ?? false,
  taxes: objectsIn(getValue(commerce, 'taxes')),
});

type Programs = { findById(id: string): Promise<Program | null> };

export async function getBagConfigForCardMaster(
  cardMasterId: string,
  programs: Programs = getPartyServices().cardMasterRepository,
): Promise<BagConfig> {
  const master = await programs.findById(cardMasterId);
  if (master) return bagConfigOf(master);
  throw new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message: `CardMaster not found: ${cardMasterId}` });
}
