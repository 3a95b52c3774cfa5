/**
 * The one writer of dates and times, in the language of the app.
 *
 * `formatDateTime(value)` wraps a moment, seen on the clock of the device or of a named zone.
 * Patterns are made of letters (YYYY, MMM, D, h, mm, a …) with literal text in brackets, or name
 * a pattern of the language: "ll" and "l" a date with and without the year, "LL" and "L" the
 * same with the time, "LT" a time, always without the minutes of a full hour where people say it
 * so. "lyx" and "LYX" leave out the current year, too, and "dlyx" is "lyx" with the weekday, which
 * some languages put behind the date; "DLYX" is the same with the time.
 */

import { currentDateLocale, dateLocales, registerDateLocale, selectDateLocale } from './locales/registry';
import type { DateLocale } from './locales/types';
import { readTime } from './readTime';
import { closeMomentText, relativeText } from './relativeText';
import { getZone, LOCAL_ZONE, type Zone } from './zones';

export type DateTimeInput = DateTime | Date | number | string;
type CalendarUnit = 'day' | 'month' | 'year';

const MINUTE = 60_000;
const DAY = 86_400_000;
const DATE_ONLY = /^\d{4}-\d{2}-\d{2}$/;
const NAMED_PATTERN = /\[[^\]]*\]|DLYX|LYX|LTX|LTS|LTN|LT|L{1,4}|d?lyx|l{1,4}/g;
const LETTERS = /\[([^\]]*)\]|YYYY|YY|M{1,4}|Do|D{1,2}|d{1,4}|H{1,2}|h{1,2}|m{1,2}|s{1,2}|SSS|A|a|ZZ?/g;

const pad = (value: number, length = 2): string => String(value).padStart(length, '0');

function offsetText(minutes: number, separator: string): string {
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${pad(Math.floor(size / 60))}${separator}${pad(size % 60)}`;
}

const LETTER_TEXTS: Readonly<Record<string, (at: DateTime, words: DateLocale) => string | number | undefined>> = {
  YYYY: (at) => pad(at.year(), 4),
  YY: (at) => pad(at.year() % 100),
  M: (at) => at.month() + 1,
  MM: (at) => pad(at.month() + 1),
  MMM: (at, words) => words.monthsShort[at.month()],
  MMMM: (at, words) => words.months[at.month()],
  D: (at) => at.date(),
  DD: (at) => pad(at.date()),
  Do: (at, words) => words.ordinal(at.date()),
  d: (at) => at.day(),
  dd: (at, words) => words.weekdaysMin[at.day()],
  ddd: (at, words) => words.weekdaysShort[at.day()],
  dddd: (at, words) => words.weekdays[at.day()],
  H: (at) => at.hour(),
  HH: (at) => pad(at.hour()),
  h: (at) => at.hour() % 12 || 12,
  hh: (at) => pad(at.hour() % 12 || 12),
  m: (at) => at.minute(),
  mm: (at) => pad(at.minute()),
  s: (at) => at.second(),
  ss: (at) => pad(at.second()),
  SSS: (at) => pad(at.millisecond(), 3),
  a: (at, words) => (words.meridiem ?? ['am', 'pm'])[at.hour() < 12 ? 0 : 1],
  A: (at, words) => (words.meridiem ?? ['AM', 'PM'])[at.hour() < 12 ? 0 : 1],
  Z: (at) => offsetText(at.utcOffset(), ':'),
  ZZ: (at) => offsetText(at.utcOffset(), ''),
};

/** Puts the language's own patterns in place of their names, also where one names another. */
function spellOut(pattern: string, at: DateTime): string {
  const { formats, calendar } = currentDateLocale();
  const patterns: Readonly<Record<string, string>> = { ...formats, DLYX: calendar.timeFormat.replace('%c', 'dlyx') };
  const isThisYear = at.isSame(Date.now(), 'year');
  // One screen must not say "7pm" and "7:00pm", whichever of its names the time is asked by.
  const time = at.minute() === 0 ? 'LTS' : 'LT';
  const chosen: Readonly<Record<string, keyof DateLocale['formats']>> = {
    LT: time,
    LTN: time,
    LTX: time,
    lyx: isThisYear ? 'l' : 'll',
    LYX: isThisYear ? 'L' : 'LL',
  };
  return pattern.replace(NAMED_PATTERN, (name) =>
    name.startsWith('[') ? name : spellOut(patterns[chosen[name] ?? name] ?? '', at),
  );
}

function toInstant(value: DateTimeInput): number {
  // A date without a time means that day here, not midnight in Greenwich.
  if (typeof value === 'string' && DATE_ONLY.test(value)) return new Date(`${value}T00:00:00`).getTime();
  return typeof value === 'string' ? readTime(value) : value.valueOf();
}

/** A moment on the clock of one zone. It never changes: the setters give a new one. */
export class DateTime {
  /** Holds the clock's fields as if they were UTC. */
  private readonly wall: Date;

  constructor(
    private readonly instant: number,
    private readonly zone: Zone = LOCAL_ZONE,
  ) {
    this.wall = new Date(zone.toWall(instant));
  }

  private with(change: (wall: Date) => void): DateTime {
    const wall = new Date(this.wall);
    change(wall);
    return new DateTime(this.zone.toInstant(wall.getTime()), this.zone);
  }

  valueOf(): number {
    return this.instant;
  }

  toDate(): Date {
    return new Date(this.instant);
  }

  year(): number {
    return this.wall.getUTCFullYear();
  }

  /** 0 is January. */
  month(): number {
    return this.wall.getUTCMonth();
  }

  date(): number {
    return this.wall.getUTCDate();
  }

  /** 0 is Sunday. */
  day(): number {
    return this.wall.getUTCDay();
  }

  hour(): number;
  hour(value: number): DateTime;
  hour(value?: number): number | DateTime {
    return value === undefined ? this.wall.getUTCHours() : this.with((wall) => wall.setUTCHours(value));
  }

  minute(): number;
  minute(value: number): DateTime;
  minute(value?: number): number | DateTime {
    return value === undefined ? this.wall.getUTCMinutes() : this.with((wall) => wall.setUTCMinutes(value));
  }

  second(): number;
  second(value: number): DateTime;
  second(value?: number): number | DateTime {
    return value === undefined ? this.wall.getUTCSeconds() : this.with((wall) => wall.setUTCSeconds(value));
  }

  millisecond(): number;
  millisecond(value: number): DateTime;
  millisecond(value?: number): number | DateTime {
    return value === undefined ? this.wall.getUTCMilliseconds() : this.with((wall) => wall.setUTCMilliseconds(value));
  }

  /** 1 is Monday, 7 is Sunday; set within the week that begins on Monday. */
  isoWeekday(): number;
  isoWeekday(value: number): DateTime;
  isoWeekday(value?: number): number | DateTime {
    const weekday = this.day() || 7;
    return value === undefined ? weekday : this.add(value - weekday, 'day');
  }

  /** Minutes ahead of UTC. */
  utcOffset(): number {
    return Math.round((this.wall.getTime() - this.instant) / MINUTE);
  }

  /** The same moment on a zone's clock, or the same clock time in that zone. Throws for an unknown zone. */
  tz(name: string, keepClockTime = false): DateTime {
    const zone = getZone(name);
    return new DateTime(keepClockTime ? zone.toInstant(this.wall.getTime()) : this.instant, zone);
  }

  /** Whole days later at the same clock time, whatever the clocks did in between. */
  add(count: number, unit: 'day'): DateTime;
  add(span: { days: number }): DateTime;
  add(count: number | { days: number }, _unit?: 'day'): DateTime {
    const days = typeof count === 'number' ? count : count.days;
    return this.with((wall) => wall.setUTCDate(wall.getUTCDate() + days));
  }

  startOf(_unit: 'day'): DateTime {
    return this.with((wall) => wall.setUTCHours(0, 0, 0, 0));
  }

  isBefore(other: DateTimeInput): boolean {
    return this.instant < toInstant(other);
  }

  /** Without a unit: the same moment; with one: the same day, month or year on this clock. */
  isSame(other: DateTimeInput, unit?: CalendarUnit): boolean {
    const instant = toInstant(other);
    if (!unit) return this.instant === instant;
    const wall = new Date(this.zone.toWall(instant));
    return (
      this.year() === wall.getUTCFullYear() &&
      (unit === 'year' || this.month() === wall.getUTCMonth()) &&
      (unit !== 'day' || this.date() === wall.getUTCDate())
    );
  }

  /** Calendar days from another moment's day to this one's. */
  daysFrom(other: DateTimeInput): number {
    const dayOf = (wall: number): number => Math.floor(wall / DAY);
    return dayOf(this.wall.getTime()) - dayOf(this.zone.toWall(toInstant(other)));
  }

  /** Empty for a moment that is none. */
  format(pattern: string): string {
    if (Number.isNaN(this.instant)) return '';
    const words = currentDateLocale();
    return spellOut(pattern, this).replace(LETTERS, (letters, literal?: string) =>
      String(literal ?? LETTER_TEXTS[letters]?.(this, words) ?? letters),
    );
  }

  /** "In 5 minutes", "2 days ago". */
  fromNow(): string {
    return relativeText(this.instant - Date.now());
  }

  /** As people say it: "just now", "5 minutes ago", "Yesterday, 9am", then the date and time. */
  humane(): string {
    const { humane, calendar } = currentDateLocale();
    const days = this.daysFrom(Date.now());
    const distance = Math.abs(days);
    if (distance <= humane.daysToRelative) return closeMomentText(this.instant - Date.now());
    if (distance > humane.daysToCalendar) return this.format('LYX');
    return this.format(calendar.timeFormat.replace('%c', days < 0 ? calendar.lastDay : calendar.nextDay));
  }
}

/** The text of an opening time; `end` is a day later when the period passes midnight. */
function getTimePeriod(start: DateTime, end: DateTime): string {
  const words = currentDateLocale().timePeriod;
  // By the clock on the wall: the days on which clocks change have 23 or 25 hours.
  const length = end.valueOf() - start.valueOf() + (end.utcOffset() - start.utcOffset()) * MINUTE;
  if (length < 0) return words.closed;
  if (length % DAY === 0) return words.open24Hours;
  // A period that ends at midnight belongs to the day it began on.
  const isSameDay = start.isSame(end.valueOf() - 1, 'day');
  const isSameMeridiem = start.hour() < 12 === end.hour() < 12;
  const patterns = words[isSameDay ? (isSameMeridiem ? 'sameMeridiem' : 'sameDay') : 'crossDay'];
  return patterns.format
    .replace('%nextDay', words.nextDay)
    .replace('%ds', start.format(patterns.startTime))
    .replace('%de', end.format(patterns.endTime));
}

/** The current locale's name. A given name is made current first; a definition is only registered. */
function locale(name?: string): string;
function locale(definition: DateLocale, preset: undefined, isRegisteredOnly: true): string;
function locale(given?: string | DateLocale): string {
  if (typeof given === 'string') selectDateLocale(given);
  else if (given) registerDateLocale(given);
  return currentDateLocale().name;
}

export const formatDateTime = Object.assign(
  (value: DateTimeInput = Date.now()): DateTime => new DateTime(toInstant(value)),
  { locale, Ls: dateLocales as Readonly<typeof dateLocales>, getTimePeriod },
);
