import { HUMANE_LIMITS, openingPatterns, periodPatterns } from './ranges';
import type { DateLocale } from './types';

const MONTHS = ['1月', '2月', '3月', '4月', '5月', '6月', '7月', '8月', '9月', '10月', '11月', '12月'];
const DAYS = ['日', '月', '火', '水', '木', '金', '土'];

const UNITS = {
  s: '1秒',
  ss: '%d秒',
  m: '1分',
  mm: '%d分',
  h: '1時間',
  hh: '%d時間',
  d: '1日',
  dd: '%d日',
  M: '1か月',
  MM: '%dか月',
  y: '1年',
  yy: '%d年',
};

export const japanese: DateLocale = {
  name: 'ja',
  weekdays: DAYS.map((day) => `${day}曜日`),
  weekdaysShort: DAYS,
  weekdaysMin: DAYS,
  months: MONTHS,
  monthsShort: MONTHS,
  weekStart: 0,
  meridiem: ['午前', '午後'],
  formats: {
    LTS: 'H:mm',
    LT: 'H:mm',
    L: 'M月D日 LTX',
    LL: 'YYYY年M月D日 LTX',
    LLL: 'M月D日(ddd) LTX',
    LLLL: 'YYYY年M月D日(ddd) LTX',
    l: 'M月D日',
    ll: 'YYYY年M月D日',
    lll: 'M月D日(ddd)',
    llll: 'YYYY年M月D日(ddd)',
    dlyx: 'lyx(ddd)',
  },
  calendar: {
    lastDay: '[昨日]',
    sameDay: '[今日]',
    nextDay: '[明日]',
    lastWeek: '[先週の]dddd',
    sameWeek: '[今週の]dddd',
    nextWeek: '[来週の]dddd',
    sameYear: 'l',
    sameElse: 'll',
    timeFormat: '%c LTX',
  },
  humane: { ...HUMANE_LIMITS, ...UNITS, soon: '数%u後', justnow: 'たった今' },
  period: periodPatterns('l'),
  timePeriod: openingPatterns({ nextDay: '翌日', open24Hours: '24時間営業', closed: '休業' }),
  relativeTime: { ...UNITS, future: '%s後', past: '%s前', s: '数秒' },
  ordinal: (value) => `${value}番目`,
};
