import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}}분',
  minute_other: '{{count}}분',
  hour_one: '{{count}}시간',
  hour_other: '{{count}}시간',
  hourMinute: '{{hours}} {{minutes}}',
};
