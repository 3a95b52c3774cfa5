import type { FieldStyles } from '@/forms/fields/fieldProps';
import type { StylePart } from '@/forms/inputs/kit/contract';

type Parts<Name extends string> = Readonly<Partial<Record<Name, StylePart>>>;

/** The styles of a whole form, by what they are for. */
export interface FormStyles {
  readonly form?: StylePart;
  readonly row?: Parts<'container' | 'divider'>;
  readonly section?: Parts<'container' | 'title' | 'description' | 'content' | 'divider'>;
  readonly array?: Parts<'wrapper' | 'label' | 'container' | 'divider'>;
  readonly validation?: Parts<'container' | 'title' | 'item' | 'itemWarning'>;
  readonly fieldStyles?: FieldStyles;
}
