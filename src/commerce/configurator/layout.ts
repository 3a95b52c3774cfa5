/** What both layouts of the configurator are given. */
import type { PlainObject } from '@/core/util/objects';
import type { ConfigureNested } from './ConfigForm';
import type { ProductForm } from './rules/stockFocus';

export interface LayoutProps extends ProductForm {
  readonly title?: string;
  readonly imageUrl?: string;
  /** How many pieces may each get choices of their own; one without it. */
  readonly quantityConfig?: { readonly min: number; readonly max: number; readonly default: number };
  /** What is chosen already is changed, and may be taken away. */
  readonly isEditMode: boolean;
  readonly submitText: string;
  /** Of pieces with these choices, as people read it; none where it is not known. */
  readonly formatPrice: (pieces: readonly PlainObject[]) => string | undefined;
  /** The choices for each piece; none when the person wants none after all. */
  readonly onSubmit: (pieces: readonly PlainObject[]) => void;
  readonly onCancel: () => void;
  readonly onConfigureNested: ConfigureNested;
}
