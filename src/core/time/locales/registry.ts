import { english } from './en';
import type { DateLocale } from './types';

/** The registered locales by name. English is always there. */
export const dateLocales: Record<string, DateLocale> = { en: english };

let current = english;

export const currentDateLocale = (): DateLocale => current;

export function registerDateLocale(locale: DateLocale): void {
  dateLocales[locale.name] = locale;
}

/** A name that isn't registered changes nothing. */
export function selectDateLocale(name: string): void {
  current = dateLocales[name] ?? current;
}
