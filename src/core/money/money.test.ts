import {
  formatCurrency,
  formatCurrencyDisplay,
  formatNumber,
  getCurrencyInputProps,
  roundToCurrency,
  toPriceText,
} from './money';

const plain = (text: string) => text.replace(/\s/g, ' ');

it.each<[string, Parameters<typeof formatCurrencyDisplay>, string]>([
  ['symbol and decimals of the locale and currency', [1234.5, 'USD', 'en-US'], '$1,234.50'],
  ['a currency without decimals', [1234, 'JPY', 'en-US'], '¥1,234'],
  ['a currency whose decimals are out of use', [1200, 'TWD', 'zh-TW'], '$1,200'],
  ['the sign of Singapore in other regions, too', [20, 'SGD', 'en-GB', { precision: 0 }], 'S$20'],
  ['the sign of Singapore at home', [20, 'SGD', 'en-SG', { precision: 0 }], 'S$20'],
  ['a sign of letters with air', [1250, 'IDR', 'en-US'], 'Rp 1,250'],
  ['the symbol behind the number', [1.5, 'EUR', 'de-DE'], '1,50 €'],
  ['the digits of the app on a device that has others', [1234.5, 'USD', 'mr-IN'], '$1,234.50'],
  ['a brand’s own symbol and decimals', [7, { code: 'USD', symbol: 'pts', precision: 0 }, 'en-US'], 'pts7'],
  ['no decimals on request', [7.4, 'USD', 'en-US', { precision: 0 }], '$7'],
  ['an amount owed', [-3, 'USD', 'en-US'], '-$3.00'],
  ['next to nothing', [-0.001, 'USD', 'en-US'], '$0.00'],
  ['what a sum left of half a cent, as it is counted', [0.015 * 11, 'USD', 'en-US'], '$0.17'],
  ['a code that is none', [3, 'coins', 'en-US'], '3 coins'],
])('shows %s', (_case, parameters, expected) => {
  expect(plain(formatCurrencyDisplay(...parameters))).toBe(expected);
});

it('prepares an amount for its entry field', () => {
  const config = { currency: 'EUR', locale: 'de-DE' };
  const { formatted, ...rest } = formatCurrency(1234.5, config);
  expect(plain(formatted)).toBe('1.234,50 €');
  expect(rest).toEqual({ value: 1234.5, input: '1234,50' });
  expect(getCurrencyInputProps(config)).toMatchObject({ prefix: '', precision: 2 });
});

it('lets people fill in an amount also where a brand has written its sign for the code', () => {
  const config = { currency: 'NT$', locale: 'en-US' };
  expect(formatCurrency(5, config)).toEqual({ formatted: '5 NT$', value: 5, input: '5.00' });
  expect(getCurrencyInputProps(config)).toEqual({ prefix: '', suffix: ' NT$', precision: 2 });
});

it.each([
  [1.005, 2, 1.01],
  [-1.005, 2, -1.01],
  [2.5, 0, 3],
  [0.1 + 0.2, 2, 0.3],
])('rounds %d to %d decimals: %d', (value, precision, expected) => {
  expect(roundToCurrency(value, { code: 'USD', precision })).toBe(expected);
});

/** The sheets of Google and Apple refuse "12.5", and "1200.00" for money that has no cents. */
it.each([
  [12.5, 'SGD', '12.50'],
  [0.1 + 0.2, 'SGD', '0.30'],
  [1200, 'JPY', '1200'],
])('writes %s %s for a payment sheet as "%s"', (amount, currency, text) => {
  expect(toPriceText(amount, currency)).toBe(text);
});

it('writes a plain number in the locale’s way', () => {
  expect(formatNumber(1234.56, 'de-DE', { maximumFractionDigits: 0 })).toBe('1.235');
});
