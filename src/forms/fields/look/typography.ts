/** Type sizes of a field as shares of its entry's, so that a larger entry takes its label along. */
import type { FormMode } from '@/forms/fields/fieldProps';
import type { FormVariant } from '@/forms/labels/labelLayout';
import { isNonTextInput } from '@/forms/values/inputFacts';
import type { Theme } from '@/shared/ui/theme/theme';

interface Ratios {
  /** Height of a line of the entry. */
  readonly line: number;
  readonly label: number;
  /** What a label that floats up shrinks to. */
  readonly floated: number;
  readonly hint: number;
  readonly tip: number;
}

export const TYPOGRAPHY_RATIOS: Readonly<Record<FormVariant, Ratios>> = {
  material: { line: 1.4375, label: 1, floated: 0.75, hint: 0.8, tip: 0.8 },
  compact: { line: 1.3, label: 1, floated: 1, hint: 0.8, tip: 0.8 },
  traditional: { line: 1.4375, label: 0.75, floated: 1, hint: 0.75, tip: 0.8 },
};

export const getInputFontSize = (fontSizes: Theme['fontSize'], variant: FormVariant, type?: string): number =>
  variant === 'compact' || isNonTextInput(type) ? fontSizes.body1 : fontSizes.body2;

/** A list's heading is as large as the labels inside it. */
export function getArrayLabelFontSize(
  fontSizes: Theme['fontSize'],
  variant: FormVariant = 'material',
  mode: FormMode = 'edit',
  override?: number,
): number {
  const { floated, label } = TYPOGRAPHY_RATIOS[variant];
  return (override ?? getInputFontSize(fontSizes, variant)) * (mode === 'edit' ? floated : label);
}
