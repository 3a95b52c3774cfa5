import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'カレンダーに追加しました',
    minutes: '{{time}} 分前にお知らせします。',
  },
};
