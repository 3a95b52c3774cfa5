import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}} 分鐘',
  minute_other: '{{count}} 分鐘',
  hour_one: '{{count}} 小時',
  hour_other: '{{count}} 小時',
  day_one: '{{count}} 日',
  day_other: '{{count}} 日',
  hourMinute: '{{hours}} {{minutes}}',
};
