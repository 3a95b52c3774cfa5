/**
 * What a brand may set of the sheet around its page. Nothing that would keep people from closing it, and nothing that
 * could move or cover the line that says who speaks, where there is one.
 */
import { getField, getText } from '@/core/util/objects';
import type { SheetOptions } from '@/shared/ui/modals/types';
import { readStyle } from '@/shared/ui/theme/givenStyle';

const FLAGS = ['enableOverDrag', 'liftOnKeyboard'] as const satisfies readonly (keyof SheetOptions)[];
/** The ways out, on phones without a key for it. */
const GESTURES = [
  'enablePanDownToClose',
  'enableContentPanningGesture',
  'enableHandlePanningGesture',
] as const satisfies readonly (keyof SheetOptions)[];
const PLACES = ['topInset', 'bottomInset'] as const satisfies readonly (keyof SheetOptions)[];
const STYLES = [
  'style',
  'backgroundStyle',
  'handleStyle',
  'handleIndicatorStyle',
] as const satisfies readonly (keyof SheetOptions)[];

export function readSheetSettings(given: unknown, speaker?: string): SheetOptions {
  const frame: ReadonlyArray<readonly [string, unknown]> = [
    ['detached', getField(given, 'detached', 'flag')],
    ...GESTURES.map((name) => [name, getField(given, name, 'flag')] as const),
    ...PLACES.map((name) => [name, getField(given, name, 'number')] as const),
    ...STYLES.map((name) => [name, readStyle(getField(given, name, 'object'))] as const),
  ];
  const settings: ReadonlyArray<readonly [string, unknown]> = [
    ...FLAGS.map((name) => [name, getField(given, name, 'flag')] as const),
    ['backdropOpacity', getField(given, 'backdropOpacity', 'number')],
    ['backdropColor', getText(given, 'backdropColor')],
    ...(speaker ? [] : frame),
  ];
  return Object.fromEntries(settings.filter(([, value]) => value !== undefined));
}
