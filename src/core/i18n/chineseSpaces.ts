/**
 * Chinese sets a space between its own characters and a name in Latin letters, and none between two of its own. A text
 * can't know which of the two will be filled into it.
 */
const HAN = '[\\u3400-\\u9fff]';
const STARTS_HAN = new RegExp(`^${HAN}`);
const ENDS_HAN = new RegExp(`${HAN}$`);
const LATIN = /[A-Za-z\u00c0-\u024f]/;
const STARTS_LATIN = /^[A-Za-z\u00c0-\u024f\d]/;
const ENDS_LATIN = /[A-Za-z\u00c0-\u024f\d]$/;

/** Marks around a value, of which nothing stays: what it wants beside it. */
const CLOSE = '\ue000';
const APART = '\ue001';
const JOINTS: ReadonlyArray<readonly [RegExp, string]> = [
  [new RegExp(`(${HAN}) ${CLOSE}`, 'g'), '$1'],
  [new RegExp(`${CLOSE} (?=${HAN})`, 'g'), ''],
  [new RegExp(`(${HAN})${APART}`, 'g'), '$1 '],
  [new RegExp(`${APART}(?=${HAN})`, 'g'), ' '],
  [new RegExp(`[${CLOSE}${APART}]`, 'g'), ''],
];

/** Numbers and dates stand as the text has them. */
function mark(value: string): string {
  const isName = LATIN.test(value);
  const before = STARTS_HAN.test(value) ? CLOSE : isName && STARTS_LATIN.test(value) ? APART : '';
  const after = ENDS_HAN.test(value) ? CLOSE : isName && ENDS_LATIN.test(value) ? APART : '';
  return before + value + after;
}

const NO_VALUES: readonly string[] = ['ns', 'defaultValue', 'context'];

/** Fills a text by `fill`, and sets the spaces around what was filled in. */
export function withChineseSpaces<Options extends object, Text>(options: Options, fill: (options: Options) => Text) {
  const marked = Object.entries(options).map(([name, value]) => [
    name,
    typeof value === 'string' && !NO_VALUES.includes(name) ? mark(value) : value,
  ]);
  const text = fill(Object.fromEntries(marked));
  return typeof text === 'string' ? JOINTS.reduce<string>((left, [joint, by]) => left.replace(joint, by), text) : text;
}
