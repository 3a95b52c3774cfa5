/**
 * A card programme is put together from what each area of the world knows about it, in a file of its
 * own. What an area wants to say of a brand stands there, too: as members of `Brand` that it
 * declares, or in a table of its own by the brand's key.
 */
import type { PlainObject } from '@/core/util/objects';
import type { Brand, WidgetPlan } from '../brands/brand';

/** Members of the programme's record: objects are merged with those of other areas, lists joined. */
export type ProgrammePart = (
  key: string,
  brand: Brand,
) => PlainObject & { readonly widgets?: readonly (string | WidgetPlan)[] };
