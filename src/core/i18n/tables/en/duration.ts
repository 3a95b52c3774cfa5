export const duration = {
  minute_one: '{{count}} minute',
  minute_other: '{{count}} minutes',
  hour_one: '{{count}} hour',
  hour_other: '{{count}} hours',
  day_one: '{{count}} day',
  day_other: '{{count}} days',
  hourMinute: '{{hours}} {{minutes}}',
};
