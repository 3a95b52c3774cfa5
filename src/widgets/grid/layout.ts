/**
 * How many widgets stand beside each other under a card, and how large. They share the room evenly, and get
 * smaller before one is out of sight. Where even that is not enough they scroll sideways, with half a widget
 * at the edge to tell that there is more. Names that would get too small to read have another row made for them.
 */
import { FONT_SIZE, SIZE, SPACING } from '@/shared/ui/theme/tokens';

const COLUMNS = 4;
/** For long names: first over the whole width, then fewer of them. */
const SPREAD_COLUMNS = [4, 3, 2] as const;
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
  /** Of a single row with its names. */
  LEAST_HEIGHT: SIZE.m56 + 2 * SPACING.md + SIZE.m20,
  /** Names get this small before they are cut. */
  LEAST_LABEL: FONT_SIZE.tip1,
  /** Of the widget's width. */
  CIRCLE: 0.8,
  /** Of the circle. */
  GLYPH: 0.5,
} as const;
const { PADDING, ROW_GAP, SIZE_MIN, LEAST_LABEL } = WIDGET_LAYOUT;

export interface WidgetGridLayout {
  readonly columns: number;
  readonly rows: number;
  readonly widgetWidth: number;
  readonly columnGap: number;
  readonly needsScroll: boolean;
  /** How many lines a name of several words may take. */
  readonly labelLines: 1 | 2;
}

type Places = Omit<WidgetGridLayout, 'labelLines'>;

/** Names reach into the gaps. */
export const getLabelWidth = ({ widgetWidth, columnGap }: Places): number => widgetWidth + Math.max(0, columnGap - GAP);

const within = (least: number, value: number, most: number): number => Math.max(least, Math.min(value, most));

/** Against a letter's height, a little more than in the app's typeface. Those of the scripts from Hangul on fill a square. */
function widthOfLetter(letter: string): number {
  if (letter >= '\u1100') return 1;
  if ("fijlrtI'. ".includes(letter)) return 0.36;
  return 'mwMW'.includes(letter) ? 0.9 : 0.62;
}
const widthOf = (text: string, fontSize: number): number =>
  [...text].reduce((width, letter) => width + widthOfLetter(letter), 0) * fontSize;

/** A single word gets smaller rather than lose its last letters to a second line. */
export function countLabelLines(label: string, labelWidth: number, fontScale: number): 1 | 2 {
  const size = label.includes(' ') ? FONT_SIZE.caption2 : LEAST_LABEL;
  return widthOf(label, size * fontScale) > labelWidth ? 2 : 1;
}

/** Lines break between words; a name without any breaks where its room ends. */
function fits(label: string, fontSize: number, room: number, lines: number): boolean {
  if (!label.includes(' ')) return widthOf(label, fontSize) <= room * lines;
  let line = 1;
  let end = 0;
  for (const word of label.split(' ')) {
    const width = widthOf(word, fontSize);
    if (width > room) return false;
    const next = end === 0 ? width : end + widthOf(' ', fontSize) + width;
    if (next > room) line += 1;
    end = next > room ? width : next;
  }
  return line <= lines;
}

const STEP = 0.5;

/** The size in which all names can be read: one that is smaller than its neighbours looks like less. */
export function findLabelSize(
  labels: readonly string[],
  labelWidth: number,
  fontScale: number,
  mostLines: 1 | 2 = 2,
): number {
  const isRoomFor = (size: number) =>
    labels.every((label) => fits(label, size * fontScale, labelWidth, label.includes(' ') ? mostLines : 1));
  let size: number = FONT_SIZE.caption2;
  while (size > LEAST_LABEL && !isRoomFor(size)) size -= STEP;
  return size;
}

/** For an area of this size, margins included. Names get a second line where one of them needs it. */
export function calculateWidgetGrid(
  width: number,
  height: number,
  labels: readonly string[],
  fontScale = 1,
): WidgetGridLayout {
  const lineHeight = Math.ceil(FONT_SIZE.caption2 * fontScale * 1.4);
  const layOut = (columns: number, isSpread: boolean, labelLines: 1 | 2 = 2): WidgetGridLayout => {
    const plain = arrange(width, height, labels.length, lineHeight, columns, isSpread);
    const lines = Math.max(...labels.map((label) => countLabelLines(label, getLabelWidth(plain), fontScale)));
    const isHigh = labelLines > 1 && lines > 1;
    const places = isHigh ? arrange(width, height, labels.length, lineHeight * lines, columns, isSpread) : plain;
    return { ...places, labelLines };
  };
  const isReadable = (layout: WidgetGridLayout) =>
    labels.every((label) =>
      fits(label, LEAST_LABEL * fontScale, getLabelWidth(layout), label.includes(' ') ? layout.labelLines : 1),
    );
  const usual = layOut(COLUMNS, false);
  // Smaller letters on one line before a widget is out of sight.
  const layouts = [usual, layOut(COLUMNS, false, 1), ...SPREAD_COLUMNS.map((columns) => layOut(columns, true))];
  return layouts.find((layout) => !layout.needsScroll && isReadable(layout)) ?? usual;
}

/** So far apart that the edge of the room goes through the middle of one. */
function getScrolledGap(width: number, widgetWidth: number): number {
  const room = width - PADDING - HALF_A_COLUMN * widgetWidth;
  return room / Math.floor(room / (widgetWidth + GAP)) - widgetWidth;
}

/** The largest widgets of which all fit; none where they would get too small for a finger. */
function findFullGrid(width: number, room: number, count: number, labelHeight: number): Places | undefined {
  const grids = Array.from({ length: ROWS_MAX }, (_, index) => {
    const rows = index + 1;
    const columns = Math.ceil(count / rows);
    const byWidth = Math.floor((width - 2 * PADDING - GAP * (columns - 1)) / columns);
    const byHeight = Math.floor(room / rows - labelHeight - ROW_GAP);
    return { columns, rows, widgetWidth: Math.min(byWidth, byHeight), columnGap: GAP, needsScroll: false };
  });
  const [largest] = grids.sort((one, other) => other.widgetWidth - one.widgetWidth);
  return largest && largest.widgetWidth >= SIZE_MIN ? largest : undefined;
}

function arrange(
  width: number,
  height: number,
  count: number,
  labelHeight: number,
  mostColumns: number,
  isSpread: boolean,
): Places {
  const shownColumns = COLUMNS + HALF_A_COLUMN;
  const byWidth = Math.floor((width - 2 * PADDING - GAP * (shownColumns - 1)) / shownColumns);
  const neededRows = Math.ceil(count / mostColumns);
  const room = height - 2 * PADDING + ROW_GAP;
  const byHeight = Math.floor(room / within(1, neededRows, ROWS_PREFERRED) - labelHeight - ROW_GAP);
  const widgetWidth = Math.max(SIZE_MIN, Math.min(byWidth, byHeight));

  const rowsThatFit = within(1, Math.floor(room / (widgetWidth + labelHeight + ROW_GAP)), ROWS_MAX);
  const rows = Math.min(rowsThatFit, neededRows);
  const columns = Math.ceil(count / Math.max(1, rows));
  if (neededRows <= rowsThatFit) {
    const free = (width - 2 * PADDING - columns * widgetWidth) / Math.max(1, columns - 1);
    const columnGap = isSpread ? Math.floor(free) : within(GAP, Math.floor(free), LOOSE_GAP);
    return { columns, rows, widgetWidth, columnGap, needsScroll: false };
  }
  const scrolled = { columns, rows, widgetWidth, columnGap: getScrolledGap(width, widgetWidth), needsScroll: true };
  return findFullGrid(width, room, count, labelHeight) ?? scrolled;
}
