import { calculateWidgetGrid, countLabelLines, findLabelSize, getLabelWidth, WIDGET_LAYOUT } from './layout';

const SHORT = 'Offers';
const LONG = 'Benachrichtigungen';
const LINE = 14 * 1.36;

/** Of the circle, the room below it and the name. */
const rowHeight = (widgetWidth: number, lines: number, fontScale: number): number =>
  widgetWidth * 0.9 + LINE * lines * fontScale;

it.each([
  { width: 320, height: 220 },
  { width: 320, height: 300 },
  { width: 390, height: 330 },
  { width: 844, height: 200 },
])('keeps the rows apart in $width × $height, with large text and long names, too', ({ width, height }) => {
  for (const label of [SHORT, LONG]) {
    for (const fontScale of [1, 1.2]) {
      for (const count of [1, 4, 5, 9, 20]) {
        const labels = Array.from({ length: count }, () => label);
        const layout = calculateWidgetGrid(width, height, labels, fontScale);
        const { rows, columns, widgetWidth } = layout;
        const lines = countLabelLines(label, getLabelWidth(layout), fontScale);
        const needed = rows * rowHeight(widgetWidth, lines, fontScale) + (rows - 1) * WIDGET_LAYOUT.ROW_GAP;
        expect(needed).toBeLessThanOrEqual(height);
        expect(rows * columns).toBeGreaterThanOrEqual(count);
      }
    }
  }
});

it.each([
  { width: 360, height: 283 },
  { width: 375, height: 204 },
])('shows nine widgets as it shows eight, all at once, in $width × $height', ({ width, height }) => {
  const layouts = [8, 9].map((count) => calculateWidgetGrid(width, height, Array(count).fill(SHORT)));
  expect(layouts.map(({ needsScroll }) => needsScroll)).toEqual([false, false]);
});

it('writes names of two words smaller before a widget is out of sight', () => {
  const labels = ['Offers', 'Rewards', 'Messages', 'Places', 'Share', 'The line', 'Lunch', 'Add money'];
  const layout = calculateWidgetGrid(320, 200, labels);
  expect(layout).toMatchObject({ columns: 4, rows: 2, needsScroll: false });
  const size = findLabelSize(labels, getLabelWidth(layout), 1, layout.labelLines);
  expect(size).toBeGreaterThanOrEqual(WIDGET_LAYOUT.LEAST_LABEL);
});

it.each([120, 150, 200])('cuts a widget at the edge of a room of %d points when there are more', (height) => {
  const labels = Array.from({ length: 9 }, () => SHORT);
  const { needsScroll, widgetWidth, columnGap } = calculateWidgetGrid(320, height, labels);
  const cut = ((320 - WIDGET_LAYOUT.PADDING) % (widgetWidth + columnGap)) / widgetWidth;
  expect([needsScroll, cut.toFixed(1)]).toEqual([true, '0.5']);
});

it.each([
  { labels: ['Offers', 'Wi-Fi', 'Places'], room: 64, size: 14 },
  { labels: ['Offers', 'Opening hours', 'Places'], room: 64, size: 14 },
  { labels: ['Offers', 'Opening hours', 'Pembayaran'], room: 72, size: 11.5 },
  { labels: ['Offers', 'Opening hours', 'Benachrichtigungen'], room: 64, size: 11 },
  { labels: ['營業時間', '優惠'], room: 50, size: 12.5 },
])(
  'writes all names as small as the longest needs it, and never too small to read: $labels',
  ({ labels, room, size }) => {
    expect(findLabelSize(labels, room, 1)).toBe(size);
  },
);

const INDONESIAN = ['Penawaran', 'Hadiah', 'Pesan', 'Tempat', 'Pembayaran', 'Bagikan', 'Order'];
it.each([
  { names: 'Indonesian', width: 390, height: 330, labels: INDONESIAN },
  { names: 'Indonesian', width: 320, height: 192, labels: INDONESIAN },
  {
    names: 'German',
    width: 390,
    height: 330,
    labels: ['Angebote', 'Prämien', 'Nachrichten', 'Filialen', 'Benachrichtigungen'],
  },
])('finds room for $names names in $width × $height rather than cut them', ({ width, height, labels }) => {
  const layout = calculateWidgetGrid(width, height, labels);
  const size = findLabelSize(labels, getLabelWidth(layout), 1);
  expect(layout.needsScroll).toBe(false);
  expect(size).toBeGreaterThanOrEqual(11);
  expect(labels.map((label) => countLabelLines(label, getLabelWidth(layout), 1))).toEqual(labels.map(() => 1));
});
