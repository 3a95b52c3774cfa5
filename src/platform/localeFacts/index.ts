import { getCalendars, getLocales } from 'expo-localization';
import { calendarName } from './calendarName';
import type { LocaleFacts } from './types';

/** Read afresh each time: the person may change them while the app lives. */
const first = () => getLocales()[0];
const calendar = () => getCalendars()[0];

export const localeFacts: LocaleFacts = {
  languageTags: () => getLocales().map((locale) => locale.languageTag),
  country: () => first()?.regionCode ?? '',
  currencies: () => getLocales().flatMap((locale) => locale.currencyCode ?? []),
  timeZone: () => calendar()?.timeZone ?? 'UTC',
  usesMetricSystem: () => first()?.measurementSystem !== 'us',
  uses24HourClock: () => calendar()?.uses24hourClock ?? true,
  calendar: () => calendarName(calendar()?.calendar ?? undefined),
  numberFormat: () => ({
    decimalSeparator: first()?.decimalSeparator ?? '.',
    groupingSeparator: first()?.digitGroupingSeparator ?? ',',
  }),
};
