import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '캘린더에 추가했어요',
    minutes: '{{time}}분 전에 알려 드려요.',
  },
};
