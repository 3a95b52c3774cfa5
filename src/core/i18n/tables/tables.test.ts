import { NON_LATIN_SCRIPT_CHARACTERS, NON_LATIN_SCRIPT_LANGUAGES, SUPPORTED_LANGUAGES } from '../languages';
import { loadLanguage } from '../loader';
import { english } from './en/table';
import type { TranslationTable } from './shape';

type Texts = ReadonlyMap<string, string>;

function flatten(table: TranslationTable, prefix = ''): Array<[string, string]> {
  return Object.entries(table).flatMap(
    ([key, value]): Array<[string, string]> =>
      typeof value === 'string' ? [[prefix + key, value]] : flatten(value, `${prefix}${key}.`),
  );
}
const textsOf = (table: TranslationTable): Texts => new Map(flatten(table));

/** Some texts have places of their own, where a component sets in something drawn. */
const placeholdersIn = (text = ''): string[] => (text.match(/\{\{\w+\}\}|\[[A-Z]+\]|%\w+%/g) ?? []).sort();

const englishTexts = textsOf(english);
/** Names and signs that other languages write the same way. */
const SHARED = new Set([
  'OK',
  'NFC',
  'Bluetooth',
  'Edit',
  'SMS',
  'WhatsApp',
  'Alipay',
  'Apple Pay',
  'Google Pay',
  'GrabPay',
  'LINE Pay',
  'PayNow',
  "Touch 'n Go",
  'Wi-Fi',
  'Hotel',
  'Level',
  'Order',
  'Popular',
  'QR Code',
  'Web',
  '{{value}} m',
  '{{value}} km',
  '{{brand}}: {{subject}}',
  '{{brand}}：{{subject}}',
]);

it.each(SUPPORTED_LANGUAGES)(
  '%s calls buttons, tabs and choices in its sentences what they are called',
  async (language) => {
    const texts = [...textsOf(await loadLanguage(language)).values()];
    const named = texts.flatMap((text) => text.match(/(?<=[“"「‘])[^“”"「」‘’{}]+(?=[”"」’])/g) ?? []);
    expect(named.filter((name) => !texts.includes(name))).toEqual([]);
  },
);

it.each(SUPPORTED_LANGUAGES.filter((language) => language.startsWith('zh')))(
  '%s sets Latin letters and numbers apart from its own characters',
  async (language) => {
    const texts = [...textsOf(await loadLanguage(language)).values()];
    expect(texts.filter((text) => /[\u3400-\u9fff][A-Za-z0-9]|[A-Za-z0-9][\u3400-\u9fff]/.test(text))).toEqual([]);
  },
);

it('says under a declined payment in Malay that nothing was taken, in no word for “declined”', async () => {
  expect(textsOf(await loadLanguage('ms')).get('payment.nothingTaken')).not.toMatch(/tolak/);
});

it('sets no Korean particle behind a name whose last letter would choose it', async () => {
  const texts = [...textsOf(await loadLanguage('ko')).values()];
  const particle =
    /[}\]%][”’)]?(?:\(.\).?|[을를은는이가과와]|으?로는?|이?에요|예요)(?![가-힣])|[을은이과]\([를는가와]\)/;
  expect(texts.filter((text) => particle.test(text))).toEqual([]);
});

describe.each(SUPPORTED_LANGUAGES.filter((language) => language !== 'en'))('%s', (language) => {
  let texts: Texts;
  beforeAll(async () => {
    texts = textsOf(await loadLanguage(language));
  });

  it('has the keys and placeholders of English, and no empty text', () => {
    expect([...texts.keys()].sort()).toEqual([...englishTexts.keys()].sort());
    const different = [...texts].filter(
      ([key, text]) => !text || String(placeholdersIn(text)) !== String(placeholdersIn(englishTexts.get(key))),
    );
    expect(different).toEqual([]);
  });

  it('is translated', () => {
    const hasWords = (text: string) => /\p{L}/u.test(text.replace(/\{\{\w+\}\}/g, ''));
    const isForeign = (text: string) => !NON_LATIN_SCRIPT_LANGUAGES(language) || NON_LATIN_SCRIPT_CHARACTERS(text);
    const left = [...texts].filter(
      ([key, text]) => !SHARED.has(text) && hasWords(text) && (text === englishTexts.get(key) || !isForeign(text)),
    );
    expect(left).toEqual([]);
  });
});
