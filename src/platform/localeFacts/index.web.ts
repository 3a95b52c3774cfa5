import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import { calendarName } from './calendarName';
import type { LocaleFacts } from './types';

/** The answers of all questions; what is set here replaces what the browser says. */
export type LocaleAnswers = { -readonly [Question in keyof LocaleFacts]?: ReturnType<LocaleFacts[Question]> };

let given: LocaleAnswers = {};

/** Countries that measure in feet. */
const IMPERIAL = ['US', 'LR', 'MM'];

const languageTags = (): string[] => given.languageTags ?? (inBrowser ? [...navigator.languages] : ['en-US']);
const firstTag = (): string => languageTags()[0] ?? 'en-US';
const country = (): string => given.country ?? new Intl.Locale(firstTag()).maximize().region ?? '';

function readNumberFormat(): ReturnType<LocaleFacts['numberFormat']> {
  const parts = new Intl.NumberFormat(firstTag()).formatToParts(1234567.8);
  const separator = (type: 'decimal' | 'group') => parts.find((part) => part.type === type)?.value ?? '';
  return { decimalSeparator: separator('decimal'), groupingSeparator: separator('group') };
}

export const localeFacts: LocaleFacts = {
  languageTags,
  country,
  // No browser tells a currency.
  currencies: () => given.currencies ?? [],
  timeZone: () => given.timeZone ?? Intl.DateTimeFormat().resolvedOptions().timeZone,
  usesMetricSystem: () => given.usesMetricSystem ?? !IMPERIAL.includes(country()),
  uses24HourClock: () =>
    given.uses24HourClock ??
    new Intl.DateTimeFormat(firstTag(), { hour: 'numeric' }).resolvedOptions().hourCycle?.startsWith('h2') === true,
  calendar: () => given.calendar ?? calendarName(Intl.DateTimeFormat(firstTag()).resolvedOptions().calendar),
  numberFormat: () => given.numberFormat ?? readNumberFormat(),
};

export const localeControls = {
  setLocale(answers: LocaleAnswers): void {
    given = { ...given, ...answers };
  },
};

onReset(() => {
  given = {};
});
