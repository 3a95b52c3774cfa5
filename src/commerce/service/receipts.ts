/** The number that the person wants on the receipt: typed in, of their e-invoice card, or the one they used last. */
import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { E_INVOICE_CARD } from '@/data/records/cards/cardMaster';
import type { Bag } from '../bag';

export interface ReceiptSources {
  readonly cardRepository: {
    findByMasterIds(
      masterIds: readonly string[],
      includeAll?: boolean,
    ): Promise<readonly Pick<Card, 'id' | 'number' | 'barcode'>[]>;
  };
  readonly userSettingsRepository: {
    getTaxPreference(): Promise<unknown>;
    setTaxPreference(id: string): Promise<unknown>;
  };
}

const normalized = (taxId: unknown): string | undefined =>
  typeof taxId === 'string' ? taxId.replaceAll(/\s/g, '') || undefined : undefined;

/** What else the form asks for is said to whoever hands the goods over. */
export function putReceipt(bag: Bag, receipt: PlainObject | null): void {
  const { taxId: given, ...details } = receipt ?? {};
  const taxId = normalized(given);
  bag.receipt = taxId ? { taxId } : undefined;
  if (!taxId) return;
  bag.receiptAutoLoaded = true;
  const { fulfillment } = bag;
  const known = Object.entries(details).filter(([, value]) => value != null);
  if (fulfillment?.recipient && known.length > 0) {
    bag.fulfillment = { ...fulfillment, recipient: { ...fulfillment.recipient, ...Object.fromEntries(known) } };
  }
}

async function findTaxId(bag: Bag, { cardRepository, userSettingsRepository }: ReceiptSources) {
  const masterIds = bag.policy?.receipt?.cardMasterIds ?? [E_INVOICE_CARD];
  const cards = await cardRepository.findByMasterIds(masterIds, true);
  const card = cards.find(({ id }) => id !== bag.cardId);
  return card?.number || card?.barcode || getText(await userSettingsRepository.getTaxPreference(), 'id');
}

/** Once for each bag: whoever takes the number out gets it no second time. Says whether there is one now. */
export async function autoLoadReceipt(bag: Bag, sources: ReceiptSources): Promise<boolean> {
  if (bag.guest || !bag.policy?.receipt || bag.receipt?.taxId || bag.receiptAutoLoaded) return false;
  const taxId = await findTaxId(bag, sources).catch(() => undefined);
  if (taxId) putReceipt(bag, { taxId });
  return Boolean(bag.receipt);
}
