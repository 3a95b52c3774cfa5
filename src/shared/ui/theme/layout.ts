/** Measures and styles that keep sheets, modal cards, backdrops and blurred surfaces alike. */
import { IS_IOS } from '@/core/device/deviceFacts';
import { KEYBOARD_DISMISSAL } from '@/platform/keyboard';
import { edge } from '@/platform/ownColors';
import { BUTTON_SIZE_PRESETS, type ButtonSize, measure } from './buttonSizes';
import type { ColorMode } from './colors';
import type { Theme } from './theme';

export const FIXED_POSITION = { position: 'absolute', top: 0, left: 0, right: 0, bottom: 0 } as const;
export const FIXED_TOP_POSITION = { position: 'absolute', top: 0, left: 0, right: 0 } as const;
/** For headers: they stand before what scrolls under them, so that screen readers and keys come to them first. */
export const OVER_CONTENT = { ...FIXED_TOP_POSITION, zIndex: 1 } as const;
export const FIXED_BOTTOM_POSITION = { position: 'absolute', bottom: 0, left: 0, right: 0 } as const;
export const FLEX_ROW_CENTER = { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' } as const;
export const FLEX_COLUMN_CENTER = { flexDirection: 'column', alignItems: 'center', justifyContent: 'center' } as const;

export const SCROLLVIEW_PROPS = {
  keyboardDismissMode: KEYBOARD_DISMISSAL,
  keyboardShouldPersistTaps: 'handled',
  alwaysBounceVertical: false,
} as const;

/** The theme tokens that a bottom sheet is drawn with. Its content begins below `handleSpace`, with a handle or without. */
export const BOTTOM_SHEET = {
  background: 'primary',
  handle: 'tertiary',
  borderRadius: 'xxl',
  handleSpace: 'm20',
} as const;

export const MODAL_MARGIN_KEY = 'xl';
export const MODAL_SPACING_KEY = 'xxl';
export const MODAL_BORDER_RADIUS_KEY = 'xl';
export const BENEFIT_ASPECT_RATIO = 32 / 21;
/** Android's navigation bar needs a little air above it. */
export const ANDROID_BOTTOM_INSET_EXTRA = 8;
export const BOTTOM_INSET_FALLBACK = 'xl';

export const BACKDROP_COLOR = '#000000';
export const BACKDROP_OPACITY = 0.8;
export const SHEET_BACKDROP_COLOR = BACKDROP_COLOR;
export const SHEET_BACKDROP_OPACITY = BACKDROP_OPACITY;
export const MODAL_BACKDROP_COLOR = BACKDROP_COLOR;
export const MODAL_BACKDROP_OPACITY = BACKDROP_OPACITY;
export const DEFAULT_BLUR_AMOUNT = 80;
export const SEARCH_BLUR_AMOUNT = 15;

const MODAL_WIDTH = { least: 280, most: 420 };

export function getBottomSheetStyles(theme: Theme, hideHandle: boolean) {
  const radius = theme.borderRadius[BOTTOM_SHEET.borderRadius];
  return {
    handleIndicatorStyle: { backgroundColor: theme.colors.text[BOTTOM_SHEET.handle] },
    backgroundStyle: {
      ...edge,
      // At the top of the screen there is no room around a sheet.
      outlineOffset: -1,
      backgroundColor: theme.colors.background[BOTTOM_SHEET.background],
      borderTopLeftRadius: radius,
      borderTopRightRadius: radius,
      borderBottomLeftRadius: radius,
      borderBottomRightRadius: radius,
    },
    topSpaceStyle: { height: hideHandle ? theme.size[BOTTOM_SHEET.handleSpace] : 0 },
  };
}

/** A sheet's footer with one button, and the height that the content leaves free for it. */
export function getBottomSheetFooterStyles(theme: Theme, bottomInset: number, size: ButtonSize = 'md') {
  const { spacing } = theme;
  const paddingBottom = getBottomInsetPadding(bottomInset, spacing[BOTTOM_INSET_FALLBACK]);
  return {
    footerStyle: { paddingTop: spacing.md, paddingHorizontal: spacing.xxl, paddingBottom },
    footerReserve: spacing.lg + paddingBottom + measure(theme.size, BUTTON_SIZE_PRESETS[size].minHeight),
  };
}

export function getBottomInsetPadding(inset: number, fallback: number): number {
  if (inset === 0) return fallback;
  return IS_IOS ? inset : inset + ANDROID_BOTTOM_INSET_EXTRA;
}

export function getModalWidth(windowWidth: number, margin: number): number {
  return Math.min(MODAL_WIDTH.most, Math.max(MODAL_WIDTH.least, windowWidth - 2 * margin));
}

/** The width of a card in a modal, or in a window. */
export function getModalCardSize(width: number, margin: number, reduced = false): number {
  return (width - 2 * margin) * (reduced ? 0.9 : 1);
}

export function getBackdropBlurType(mode?: ColorMode): 'dark' | 'light' {
  return mode === 'dark' ? 'dark' : 'light';
}

export function getElementBlurType(mode?: ColorMode): 'systemUltraThinMaterialDark' | 'systemUltraThinMaterialLight' {
  return mode === 'dark' ? 'systemUltraThinMaterialDark' : 'systemUltraThinMaterialLight';
}

const LIGHT_BLUR_TYPES: ReadonlySet<string> = new Set([
  'light',
  'xlight',
  'systemMaterialLight',
  'systemUltraThinMaterialLight',
  'systemThinMaterialLight',
  'systemChromeMaterialLight',
  'systemThickMaterialLight',
]);

export function isLightBlurType(type: string): boolean {
  return LIGHT_BLUR_TYPES.has(type);
}
