/** What a brand may set of the sheet around its page. Nothing that would keep people from closing it. */
import { getField, getText } from '@/core/util/objects';
import type { SheetOptions } from '@/shared/ui/modals/types';
import { readStyle } from '@/shared/ui/theme/givenStyle';

const FLAGS = [
  'enablePanDownToClose',
  'enableContentPanningGesture',
  'enableHandlePanningGesture',
  'enableOverDrag',
  'liftOnKeyboard',
  'detached',
] as const satisfies readonly (keyof SheetOptions)[];
const NUMBERS = ['backdropOpacity', 'topInset', 'bottomInset'] as const satisfies readonly (keyof SheetOptions)[];
const STYLES = [
  'style',
  'backgroundStyle',
  'handleStyle',
  'handleIndicatorStyle',
] as const satisfies readonly (keyof SheetOptions)[];

export function readSheetSettings(given: unknown): SheetOptions {
  const settings: ReadonlyArray<readonly [string, unknown]> = [
    ...FLAGS.map((name) => [name, getField(given, name, 'flag')] as const),
    ...NUMBERS.map((name) => [name, getField(given, name, 'number')] as const),
    ...STYLES.map((name) => [name, readStyle(getField(given, name, 'object'))] as const),
    ['backdropColor', getText(given, 'backdropColor')],
  ];
  return Object.fromEntries(settings.filter(([, value]) => value !== undefined));
}
