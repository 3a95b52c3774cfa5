import { english, englishByDay } from './en';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import { malay } from './ms';
import type { DateLocale } from './types';
import { hongKongChinese, simplifiedChinese, traditionalChinese } from './zh';

/** Those of the app's languages, by their own names. English has one for each order of day and month. */
export const dateLocales: Partial<Record<string, DateLocale>> = Object.fromEntries(
  [
    english,
    englishByDay,
    indonesian,
    malay,
    simplifiedChinese,
    traditionalChinese,
    hongKongChinese,
    japanese,
    korean,
  ].map((locale) => [locale.name, locale]),
);

let current = english;

export const currentDateLocale = (): DateLocale => current;

export function registerDateLocale(locale: DateLocale): void {
  dateLocales[locale.name] = locale;
}

/** An unknown name changes nothing. */
export function selectDateLocale(name: string): void {
  current = dateLocales[name] ?? current;
}
