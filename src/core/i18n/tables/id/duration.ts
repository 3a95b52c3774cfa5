import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}} menit',
  minute_other: '{{count}} menit',
  hour_one: '{{count}} jam',
  hour_other: '{{count}} jam',
  day_one: '{{count}} hari',
  day_other: '{{count}} hari',
  hourMinute: '{{hours}} {{minutes}}',
};
