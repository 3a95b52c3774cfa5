import { getField, type PlainObject } from '@/core/util/objects';
import type { ProductChoice, ProductConfigurator } from '@/shared/bag/productConfigurator';
import { configureProduct } from './configurator/configureProduct';

/** For brands' pages, which put things into bags, too. */
export async function configureForBag(
  item: PlainObject,
  bag: Parameters<ProductConfigurator['configure']>[1],
): Promise<readonly ProductChoice[]> {
  const choices = await configureProduct(item, { bag });
  if (choices !== undefined) return choices ?? [];
  const { options, bundles } = item;
  return [{ options, bundles, quantity: getField(item, 'quantity', 'number') ?? 1 }];
}
