/** Asks the person how they want a product: its size, what goes with it, and how many of each kind. */
import type { PlainObject } from '@/core/util/objects';
import type { Bag } from './bagService';

/** A way in which the person wants it; each is a line of its own in the bag. */
export interface ProductChoice {
  readonly options?: unknown;
  readonly bundles?: unknown;
  readonly quantity: number;
}

export interface ProductConfigurator {
  /** None when the person wants none after all. What has nothing to choose comes back as it is, unasked. */
  configure(item: PlainObject, bag: Pick<Bag, 'masterId' | 'currency' | 'policy'>): Promise<readonly ProductChoice[]>;
}

declare module '@/core/services' {
  interface PartyServices {
    productConfigurator: ProductConfigurator;
  }
}
