import { getField, type PlainObject } from '@/core/util/objects';
import type { ProductChoice, ProductConfigurator } from '@/shared/bag/productConfigurator';
import { configureProduct } from './configurator/configureProduct';
import type { BagPolicy } from './policy/bagPolicy';

/** For brands' pages, which put things into bags, too. */
export async function configureForBag(
  item: PlainObject,
  { currency, policy }: Parameters<ProductConfigurator['configure']>[1],
): Promise<readonly ProductChoice[]> {
  const choices = await configureProduct(item, { currencyCode: currency.code, policy: policy as BagPolicy });
  if (choices !== undefined) return choices ?? [];
  const { options, bundles } = item;
  return [{ options, bundles, quantity: getField(item, 'quantity', 'number') ?? 1 }];
}
