import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '已添加到您的日历',
    minutes: '将在 {{time}} 分钟前提醒您。',
  },
};
