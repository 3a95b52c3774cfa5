/** Where a field's label stands, and the three looks of a form that decide it. */
import { InputType } from '@/forms/inputs/kit/inputTypes';

/** "material": the label floats up from the line; "compact": beside it; "traditional": above a box. */
export type FormVariant = 'material' | 'compact' | 'traditional';

/** "top-floating" lies over an empty input and makes room when it is used. */
export type LabelLayout = 'top' | 'top-floating' | 'left' | 'right' | 'none';

/** Controls that fill their space also while they are empty: a label over them would hide them. */
const NEVER_EMPTY: ReadonlySet<string | undefined> = new Set<InputType>([
  InputType.SWITCH,
  InputType.CHECKBOX,
  InputType.RADIO_LIST,
  InputType.CHECKBOX_LIST,
  InputType.SWITCH_LIST,
  InputType.QUANTITY_LIST,
  InputType.SLIDER,
]);

export function getVariantDefaultLabelLayout(variant: string, type?: string): LabelLayout {
  if (variant === 'compact') return 'left';
  return variant === 'traditional' || NEVER_EMPTY.has(type) ? 'top' : 'top-floating';
}
