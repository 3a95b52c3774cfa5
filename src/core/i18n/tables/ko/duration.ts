import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}}분',
  minute_other: '{{count}}분',
  hour_one: '{{count}}시간',
  hour_other: '{{count}}시간',
  day_one: '{{count}}일',
  day_other: '{{count}}일',
  hourMinute: '{{hours}} {{minutes}}',
};
