import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}}分',
  minute_other: '{{count}}分',
  hour_one: '{{count}}時間',
  hour_other: '{{count}}時間',
  day_one: '{{count}}日',
  day_other: '{{count}}日',
  hourMinute: '{{hours}}{{minutes}}',
};
