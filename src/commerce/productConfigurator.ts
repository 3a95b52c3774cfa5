/** The configurator for brands' pages, which put things into bags, too. */
import { getField } from '@/core/util/objects';
import type { ProductConfigurator } from '@/shared/bag/productConfigurator';
import type { BagPolicy } from './bagPolicy';
import { configureProduct } from './configurator/configureProduct';

export const productConfigurator: ProductConfigurator = {
  async configure(item, { currency, policy }) {
    const choices = await configureProduct(item, { currencyCode: currency.code, policy: policy as BagPolicy });
    if (choices !== undefined) return choices ?? [];
    const { options, bundles } = item;
    return [{ options, bundles, quantity: getField(item, 'quantity', 'number') ?? 1 }];
  },
};
