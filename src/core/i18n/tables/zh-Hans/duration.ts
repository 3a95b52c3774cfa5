import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}} 分钟',
  minute_other: '{{count}} 分钟',
  hour_one: '{{count}} 小时',
  hour_other: '{{count}} 小时',
  day_one: '{{count}} 天',
  day_other: '{{count}} 天',
  hourMinute: '{{hours}} {{minutes}}',
};
