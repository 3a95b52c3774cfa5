/** Asks the person how they want a product: its size, what goes with it, and how many of each kind. */
import type { PlainObject } from '@/core/util/objects';

/** What can be chosen, and what is chosen to begin with. Without fields there is nothing to ask. */
interface ProductForm {
  readonly fields: readonly PlainObject[];
  readonly initialValues: PlainObject;
  readonly itemConfig: PlainObject;
}

interface ProductConfigRequest extends ProductForm {
  readonly title?: string;
  readonly imageUrl?: string;
  readonly basePrice: number;
  readonly currencyCode: string;
  readonly quantityConfig: { readonly min: number; readonly max: number; readonly default: number };
}

/** What a line of the bag says about the choice. */
export interface ProductChoice {
  readonly options?: unknown;
  readonly bundles?: unknown;
}

export interface ProductConfigurator {
  prepare(item: PlainObject, currencyCode: string): ProductForm;
  /** One instance for each that the person wants; null when they want none after all. */
  show(request: ProductConfigRequest): Promise<readonly { readonly formValues: PlainObject }[] | null>;
  readChoice(formValues: PlainObject, fields: readonly PlainObject[]): ProductChoice;
}

declare module '@/core/services' {
  interface PartyServices {
    productConfigurator: ProductConfigurator;
  }
}
