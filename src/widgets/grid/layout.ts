/**
 * How many widgets stand beside each other under a card, and how large. They share the room evenly; what
 * does not fit scrolls sideways, with half a widget at the edge to tell that there is more.
 */
import { FONT_SIZE, SIZE, SPACING } from '@/shared/ui/theme/tokens';

const COLUMNS = 4;
const HALF_A_COLUMN = 0.5;
/** Icons are as large as two rows allow, even where more would fit. */
const ROWS_PREFERRED = 2;
const ROWS_MAX = 4;
const GAP = SPACING.xs;
const LOOSE_GAP = SPACING.md;

export const WIDGET_LAYOUT = {
  PADDING: SPACING.md,
  ROW_GAP: SPACING.md - SPACING.xxs,
  SIZE_MIN: SIZE.m56,
  LABEL_HEIGHT: Math.ceil(FONT_SIZE.caption2 * 1.4),
  /** Of the widget's width. */
  CIRCLE: 0.8,
  /** Of the circle. */
  GLYPH: 0.5,
} as const;
const { PADDING, ROW_GAP, SIZE_MIN, LABEL_HEIGHT } = WIDGET_LAYOUT;

export interface WidgetGridLayout {
  readonly columns: number;
  readonly rows: number;
  readonly widgetWidth: number;
  readonly columnGap: number;
  readonly needsScroll: boolean;
}

const within = (least: number, value: number, most: number): number => Math.max(least, Math.min(value, most));

/** For an area of this size, margins included. */
export function calculateWidgetGrid(width: number, height: number, count: number): WidgetGridLayout {
  const shownColumns = COLUMNS + HALF_A_COLUMN;
  const byWidth = Math.floor((width - 2 * PADDING - GAP * (shownColumns - 1)) / shownColumns);
  const neededRows = Math.ceil(count / COLUMNS);
  const room = height - 2 * PADDING + ROW_GAP;
  const byHeight = Math.floor(room / within(1, neededRows, ROWS_PREFERRED) - LABEL_HEIGHT - ROW_GAP);
  const widgetWidth = Math.max(SIZE_MIN, Math.min(byWidth, byHeight));

  const rowsThatFit = within(1, Math.floor(room / (widgetWidth + LABEL_HEIGHT + ROW_GAP)), ROWS_MAX);
  const rows = Math.min(rowsThatFit, neededRows);
  const needsScroll = neededRows > rowsThatFit;
  const columns = Math.ceil(count / Math.max(1, rows));
  return { columns, rows, widgetWidth, columnGap: columns < COLUMNS ? LOOSE_GAP : GAP, needsScroll };
}
