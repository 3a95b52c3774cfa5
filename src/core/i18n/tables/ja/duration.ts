import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}}分',
  minute_other: '{{count}}分',
  hour_one: '{{count}}時間',
  hour_other: '{{count}}時間',
  hourMinute: '{{hours}}{{minutes}}',
};
