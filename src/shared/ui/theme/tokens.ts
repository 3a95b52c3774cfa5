/**
 * The measures that every screen is laid out with, in layout points.
 *
 * Type grows in twenty small steps so that neighbouring sizes never compete; spacing in
 * seven, each clearly apart from the last.
 */

export const SPACING = { xxs: 4, xs: 6, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;

/** In a narrow window the room belongs to the words. */
export const NARROW_SPACING = { ...SPACING, lg: 12, xl: 12, xxl: 16 } as const;

/** A phone's window is as narrow as that when its page is twice as large, for weak eyes. */
export const NARROW_WINDOW = 280;

export const FONT_SIZE = {
  tiny1: 9,
  tiny2: 10,
  tip1: 11,
  tip2: 12,
  caption1: 13,
  caption2: 14,
  body1: 15,
  body2: 16,
  title1: 17,
  title2: 19,
  heading1: 21,
  heading2: 23,
  heading3: 25,
  heading4: 28,
  display1: 32,
  display2: 36,
  display3: 40,
  display4: 48,
  display5: 56,
  display6: 64,
} as const;

export const SIZE = {
  m6: 6,
  m10: 10,
  m12: 12,
  m16: 16,
  m18: 18,
  m20: 20,
  m24: 24,
  m28: 28,
  m30: 30,
  m32: 32,
  m36: 36,
  m40: 40,
  m44: 44,
  m48: 48,
  m50: 50,
  m56: 56,
  m60: 60,
  m64: 64,
  m72: 72,
  m80: 80,
  m96: 96,
  m100: 100,
  m120: 120,
  m144: 144,
  m160: 160,
  /** The smallest control that a thumb hits without looking. */
  minHeight: 44,
  headerBar: 56,
  navButton: 40,
  tabBar: 60,
} as const;

export const BORDER_RADIUS = { xxs: 4, xs: 6, sm: 8, md: 12, lg: 16, xl: 24, xxl: 28 } as const;

export const BORDER_WIDTH = { xxs: 1, xs: 1.5, md: 2, lg: 3 } as const;

/** Three tabs and the search button beside them fit a phone 360 points wide. */
export const TAB_BAR_CONSTANTS = { HEIGHT: SIZE.tabBar, ICON_SIZE: 26 } as const;

/** The pills of buttons at a screen's bottom: three of them, with six buttons, fit a phone 360 points wide. */
export const TOOLBAR_CONSTANTS = {
  HEIGHT: SIZE.m48,
  ICON_SIZE: 24,
  /** A button's diameter against its icon. */
  HEIGHT_MULTIPLIER: 2,
  /** Between the pills, and beside the outer ones. */
  GROUP_GAP: 12,
  /** At the round ends of a pill with several buttons. */
  GROUP_SPACING: 6,
  /** Between the buttons of a pill. */
  PILL_GAP: 4,
  ANIMATION_DURATION: 250,
  /** A pill comes in from so far to the right. */
  ANIMATION_SLIDE_DISTANCE: 20,
} as const;

export const SCROLL_CONSTANTS = {
  /** A screen scrolled less than this is at its top, where nothing hides. */
  TRIGGER_Y: 60,
  /** A smaller step is a finger that rests. */
  DELTA_THRESHOLD: 4,
} as const;

export type SpacingKey = keyof typeof SPACING;
export type FontSizeKey = keyof typeof FONT_SIZE;
export type SizeKey = keyof typeof SIZE;
export type BorderRadiusKey = keyof typeof BORDER_RADIUS;
export type BorderWidthKey = keyof typeof BORDER_WIDTH;
