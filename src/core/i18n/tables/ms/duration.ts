import type { Texts } from '../en/table';

export const duration: Texts<'duration'> = {
  minute_one: '{{count}} minit',
  minute_other: '{{count}} minit',
  hour_one: '{{count}} jam',
  hour_other: '{{count}} jam',
  hourMinute: '{{hours}} {{minutes}}',
};
