/**
 * Amounts as people read them. The number follows the locale, the number of decimals the
 * currency; a brand may bring a symbol and decimals of its own.
 */
import { formattingErrorTracker } from '@/core/i18n/trackers';
import { getRegionalLocale } from '@/core/locale/locale';
import { roundToDecimal } from '@/core/util/numbers';

export type Currency = string | { readonly code: string; readonly symbol?: string; readonly precision?: number };

export interface CurrencyConfig {
  readonly currency: string;
  readonly locale?: string;
  readonly symbol?: string;
  readonly precision?: number;
}

interface Notation {
  /** Texts before and after the number, blanks included; one of them is the symbol. */
  readonly prefix: string;
  readonly suffix: string;
  readonly precision: number;
}

/** Currencies whose official decimals nobody uses. */
const EVERYDAY_PRECISION: Readonly<Partial<Record<string, number>>> = { IDR: 0, TWD: 0 };

/**
 * Signs that people write at home. Other languages' tables know only the code ("SGD 20"), which would stand
 * beside the sign that brands write.
 */
const OWN_SIGNS: Readonly<Partial<Record<string, string>>> = { SGD: 'S$', MYR: 'RM', IDR: 'Rp', THB: '฿' };

/** Making a formatter takes far longer than using it. */
const formatters = new Map<string, Intl.NumberFormat>();

function formatterFor(locale: string, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = locale + JSON.stringify(options);
  const known = formatters.get(key);
  if (known) return known;
  // Arabic, Persian or Marathi devices would bring digits that no text of the app uses.
  const formatter = new Intl.NumberFormat(locale, { numberingSystem: 'latn', ...options });
  formatters.set(key, formatter);
  return formatter;
}

export function formatNumber(
  value: number,
  locale: string = getRegionalLocale(),
  options: Intl.NumberFormatOptions = {},
): string {
  return formatterFor(locale, options).format(value);
}

export function getPrecision(code: string): number {
  const official = () =>
    formatterFor('en', { style: 'currency', currency: code }).resolvedOptions().maximumFractionDigits;
  return EVERYDAY_PRECISION[code] ?? official() ?? 2;
}

/** Two decimals for a code that is none, and without one. */
export function precisionOf(currency: Currency): number {
  const { code, precision } = typeof currency === 'string' ? { code: currency, precision: undefined } : currency;
  try {
    return precision ?? (code ? getPrecision(code) : 2);
  } catch {
    return 2;
  }
}

/** To the smallest amount that can be paid in the currency. Every sum that is kept, shown or sent passes here. */
export const roundToCurrency = (amount: number, currency: Currency): number =>
  roundToDecimal(amount, precisionOf(currency));

/** Without a sign, as the phones' own payment sheets want it. */
export const toPriceText = (amount: number, currency: Currency): string =>
  roundToCurrency(amount, currency).toFixed(precisionOf(currency));

/** For amounts that mean nothing without their currency. */
export function requireCurrency(code: string | null | undefined, caller: string): string {
  if (!code) throw new Error(`${caller}: currency is missing`);
  return code;
}

function notationOf({ currency, locale = getRegionalLocale(), precision, ...own }: CurrencyConfig): Notation {
  const symbol = own.symbol || OWN_SIGNS[currency];
  const options = { style: 'currency', currency, minimumFractionDigits: 0, maximumFractionDigits: 0 } as const;
  const [before = '', after = ''] = formatterFor(locale, options).format(1).split('1');
  const withSymbol = (affix: string): string => (symbol ? affix.replace(/\S+/, () => symbol) : affix);
  // Letters need air before a figure, signs don't.
  const prefix = withSymbol(before).replace(/([$฿])\s+$/, '$1');
  return { prefix, suffix: withSymbol(after), precision: precision ?? getPrecision(currency) };
}

const digits = (precision: number) => ({ minimumFractionDigits: precision, maximumFractionDigits: precision });

export function formatCurrencyDisplay(
  amount: number,
  currency: Currency,
  locale: string = getRegionalLocale(),
  { format, ...options }: { precision?: number; symbol?: string; format?: string } = {},
): string {
  const { code, ...own } = typeof currency === 'string' ? { code: currency } : currency;
  try {
    const { prefix, suffix, precision } = notationOf({ ...own, ...options, currency: code, locale });
    // Formatters round the binary number: 1.005 would be shown as 1.00 and counted as 1.01.
    const rounded = roundToCurrency(amount, { code, precision });
    const sign = rounded < 0 ? '-' : '';
    const value = formatNumber(Math.abs(rounded), locale, digits(precision));
    if (!format?.includes('{value}')) return sign + prefix + value + suffix;
    const symbol = (prefix + suffix).trim();
    return sign + format.replaceAll('{value}', () => value).replaceAll('{symbol}', () => symbol);
  } catch (cause) {
    const fallback = `${amount} ${code}`;
    formattingErrorTracker.track({
      type: 'currency',
      locale,
      value: amount,
      currency: code,
      error: String(cause),
      fallbackUsed: fallback,
    });
    return fallback;
  }
}

interface UsualCurrency {
  readonly code?: string | null;
  readonly symbol?: string | null;
  readonly precision?: number | null;
}

/** A brand's sign and decimals belong to the money that it usually takes, and to no other that it takes as well. */
export const notationFor = (
  code: string | undefined,
  { code: usual, symbol, precision }: UsualCurrency,
): { symbol?: string; precision?: number } =>
  code && usual && usual !== code ? {} : { symbol: symbol || undefined, precision: precision ?? undefined };

interface BalanceNotation {
  readonly symbol?: string;
  readonly precision?: number;
  /** The brand's own arrangement, such as "{value} {symbol}". */
  readonly format?: string;
  readonly locale?: string;
}

/** A card's balance: as the region writes money, unless the brand arranges it itself. */
export const formatStoredValueBalance = (
  balance: number,
  currency: string,
  { symbol, precision, format, locale }: BalanceNotation = {},
): string => formatCurrencyDisplay(balance, { code: currency, symbol, precision }, locale, { format });

/** An amount for an entry field: as shown, as a number, and as the text to edit. */
export function formatCurrency(
  amount: number,
  config: CurrencyConfig,
): { formatted: string; value: number; input: string } {
  const { currency, locale, ...own } = config;
  const precision = precisionOf({ code: currency, ...own });
  return {
    formatted: formatCurrencyDisplay(amount, { code: currency, ...own }, locale),
    value: amount,
    input: formatNumber(roundToCurrency(amount, { code: currency, precision }), locale, {
      ...digits(precision),
      useGrouping: false,
    }),
  };
}

/** Forms come from brands: what is no code stands behind the amount as it is. */
export function getCurrencyInputProps(config: CurrencyConfig): Notation {
  const { currency: code, precision } = config;
  try {
    return notationOf(config);
  } catch {
    return { prefix: '', suffix: ` ${code}`, precision: precisionOf({ code, precision }) };
  }
}
