/** A product as the person wants it, ready to go into a bag. */
import { getPartyServices } from '@/core/services';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { Bag } from '@/shared/bag/bagService';
import { speakerOf } from '../bag/speaker';
import type { BagPolicy } from '../policy/bagPolicy';
import { getQuantityConstraints } from '../policy/quantities';
import { type ConfiguredItem, groupChoices } from './rules/choices';
import { convertItemConfigToFields } from './rules/fields';
import { buildItemConfigWithMainBundle } from './rules/itemConfig';
import { showProductConfig } from './showProductConfig';

interface Surroundings {
  readonly bag: Pick<Bag, 'masterId' | 'currency' | 'policy'>;
  /** The product lies in the bag already, and can be taken out. */
  readonly isEditMode?: boolean;
  readonly stockFocusIds?: readonly (string | number)[];
  /** What the choices are written into, where the product on screen says more than is to be kept. */
  readonly source?: PlainObject;
}

/**
 * The ways in which the person wants it, each with its quantity; none when they want none after all, null when
 * they gave up. Undefined where there is nothing to choose. Fails where the choices can't be shown.
 */
export async function configureProduct(
  item: PlainObject,
  { bag, isEditMode = false, stockFocusIds, source = item }: Surroundings,
): Promise<readonly ConfiguredItem[] | null | undefined> {
  const itemConfig = buildItemConfigWithMainBundle(item);
  if (convertItemConfigToFields(itemConfig).length === 0) return undefined;
  const { min, max, increment } = getQuantityConstraints(item, bag.policy as BagPolicy | undefined);
  const quantity = Math.max(1, Math.min(getField(item, 'quantity', 'number') ?? 1, max));
  // What is sold in sixes can't be had in six ways: each way would be a line that holds too few.
  const isForEach = increment === 1 && min === 1;
  const program = bag.masterId ? await getPartyServices().cardMasterService.findById(bag.masterId) : null;
  const result = await showProductConfig({
    speaker: speakerOf([item], program),
    title: getText(item, 'title'),
    imageUrl: getText(item, 'images.0'),
    itemConfig,
    basePrice: getField(item, 'unitPrice', 'number') ?? getField(item, 'price', 'number') ?? 0,
    currencyCode: bag.currency.code,
    isEditMode,
    stockFocusIds,
    existingQuantity: quantity,
    ...(isForEach && { quantityConfig: { min: isEditMode ? 0 : 1, max, default: quantity } }),
  });
  if ('error' in result) throw result.error;
  if (!result.success) return null;
  return groupChoices(
    source,
    result.instances.map(({ formValues }) => formValues),
  );
}
