import type { ProductConfigurator } from '@/shared/bag/productConfigurator';

/** Only what goes into a bag is configured. */
export const productConfigurator: ProductConfigurator = {
  prepare: () => ({ fields: [], initialValues: {}, itemConfig: {} }),
  show: async () => null,
  readChoice: () => ({}),
};
