import { HUMANE_LIMITS, openingPatterns, periodPatterns } from './ranges';
import type { DateLocale } from './types';

const MONTHS = ['1月', '2月', '3月', '4月', '5月', '6月', '7月', '8月', '9月', '10月', '11月', '12月'];
const DAYS = ['日', '一', '二', '三', '四', '五', '六'];

const withDay = (prefix: string): string[] => DAYS.map((day) => prefix + day);

/** A unit's words: Chinese does not tell one from many. */
const units = (word: { second: string; minute: string; hour: string; day: string; month: string; year: string }) => ({
  s: `1${word.second}`,
  ss: `%d${word.second}`,
  m: `1${word.minute}`,
  mm: `%d${word.minute}`,
  h: `1${word.hour}`,
  hh: `%d${word.hour}`,
  d: `1${word.day}`,
  dd: `%d${word.day}`,
  M: `1${word.month}`,
  MM: `%d${word.month}`,
  y: `1${word.year}`,
  yy: `%d${word.year}`,
});

const formats = (time: string): DateLocale['formats'] => ({
  LTS: time,
  LT: time,
  L: 'M月D日 LTX',
  LL: 'YYYY年M月D日 LTX',
  LLL: 'M月D日dddd LTX',
  LLLL: 'YYYY年M月D日dddd LTX',
  l: 'M月D日',
  ll: 'YYYY年M月D日',
  lll: 'M月D日dddd',
  llll: 'YYYY年M月D日dddd',
  dlyx: 'lyxddd',
});

const SIMPLIFIED_UNITS = units({
  second: '秒',
  minute: '分钟',
  hour: '小时',
  day: '天',
  month: '个月',
  year: '年',
});
const TRADITIONAL_UNITS = units({
  second: '秒',
  minute: '分鐘',
  hour: '小時',
  day: '天',
  month: '個月',
  year: '年',
});

export const simplifiedChinese: DateLocale = {
  name: 'zh-cn',
  weekdays: withDay('星期'),
  weekdaysShort: withDay('周'),
  weekdaysMin: DAYS,
  months: MONTHS,
  monthsShort: MONTHS,
  weekStart: 1,
  meridiem: ['上午', '下午'],
  formats: formats('HH:mm'),
  calendar: {
    lastDay: '[昨天]',
    sameDay: '[今天]',
    nextDay: '[明天]',
    lastWeek: '[上]ddd',
    sameWeek: '[本]ddd',
    nextWeek: '[下]ddd',
    sameYear: 'l',
    sameElse: 'll',
    timeFormat: '%c LTX',
  },
  humane: { ...HUMANE_LIMITS, ...SIMPLIFIED_UNITS, soon: '几%u后', justnow: '刚刚' },
  period: periodPatterns('l'),
  timePeriod: openingPatterns({ nextDay: '次日', open24Hours: '24小时营业', closed: '休息' }),
  relativeTime: { ...SIMPLIFIED_UNITS, future: '%s后', past: '%s前', s: '几秒' },
  ordinal: (value) => `第${value}`,
};

export const traditionalChinese: DateLocale = {
  name: 'zh-tw',
  weekdays: withDay('星期'),
  weekdaysShort: withDay('週'),
  weekdaysMin: DAYS,
  months: MONTHS,
  monthsShort: MONTHS,
  weekStart: 0,
  meridiem: ['上午', '下午'],
  formats: formats('ah:mm'),
  calendar: {
    lastDay: '[昨天]',
    sameDay: '[今天]',
    nextDay: '[明天]',
    lastWeek: '[上]ddd',
    sameWeek: '[本]ddd',
    nextWeek: '[下]ddd',
    sameYear: 'l',
    sameElse: 'll',
    timeFormat: '%c LTX',
  },
  humane: { ...HUMANE_LIMITS, ...TRADITIONAL_UNITS, soon: '幾%u後', justnow: '剛剛' },
  period: periodPatterns('l'),
  timePeriod: openingPatterns({ nextDay: '隔天', open24Hours: '24小時營業', closed: '公休' }),
  relativeTime: { ...TRADITIONAL_UNITS, future: '%s後', past: '%s前', s: '幾秒' },
  ordinal: (value) => `第${value}`,
};

export const hongKongChinese: DateLocale = {
  ...traditionalChinese,
  name: 'zh-hk',
  calendar: {
    ...traditionalChinese.calendar,
    lastDay: '[昨日]',
    sameDay: '[今日]',
    nextDay: '[明日]',
    lastWeek: '[上]dddd',
    sameWeek: '[本]dddd',
    nextWeek: '[下]dddd',
  },
  humane: { ...traditionalChinese.humane, d: '1日', dd: '%d日', justnow: '剛剛' },
  timePeriod: openingPatterns({ nextDay: '翌日', open24Hours: '24小時營業', closed: '休息' }),
  relativeTime: { ...traditionalChinese.relativeTime, d: '1日', dd: '%d日' },
};
