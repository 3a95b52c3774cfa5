import { HUMANE_LIMITS, openingPatterns, periodPatterns } from './ranges';
import type { DateLocale } from './types';

const MONTHS = ['1월', '2월', '3월', '4월', '5월', '6월', '7월', '8월', '9월', '10월', '11월', '12월'];
const DAYS = ['일', '월', '화', '수', '목', '금', '토'];

const UNITS = {
  s: '1초',
  ss: '%d초',
  m: '1분',
  mm: '%d분',
  h: '1시간',
  hh: '%d시간',
  d: '1일',
  dd: '%d일',
  M: '1개월',
  MM: '%d개월',
  y: '1년',
  yy: '%d년',
};

export const korean: DateLocale = {
  name: 'ko',
  weekdays: DAYS.map((day) => `${day}요일`),
  weekdaysShort: DAYS,
  weekdaysMin: DAYS,
  months: MONTHS,
  monthsShort: MONTHS,
  weekStart: 0,
  meridiem: ['오전', '오후'],
  formats: {
    LTS: 'a h:mm',
    LT: 'a h:mm',
    L: 'M월 D일 LTX',
    LL: 'YYYY년 M월 D일 LTX',
    LLL: 'M월 D일 dddd LTX',
    LLLL: 'YYYY년 M월 D일 dddd LTX',
    l: 'M월 D일',
    ll: 'YYYY년 M월 D일',
    lll: 'M월 D일 dddd',
    llll: 'YYYY년 M월 D일 dddd',
    dlyx: 'lyx (ddd)',
  },
  calendar: {
    lastDay: '[어제]',
    sameDay: '[오늘]',
    nextDay: '[내일]',
    lastWeek: '[지난주] dddd',
    sameWeek: '[이번 주] dddd',
    nextWeek: '[다음 주] dddd',
    sameYear: 'l',
    sameElse: 'll',
    timeFormat: '%c LTX',
  },
  humane: { ...HUMANE_LIMITS, ...UNITS, soon: '몇 %u 후', justnow: '방금' },
  period: periodPatterns('l'),
  timePeriod: openingPatterns({ nextDay: '다음 날', open24Hours: '24시간 영업', closed: '휴무' }),
  relativeTime: { ...UNITS, future: '%s 후', past: '%s 전', s: '몇 초' },
  ordinal: (value) => `${value}번째`,
};
