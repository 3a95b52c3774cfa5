import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '已加入你的行事曆',
    minutes: '將在 {{time}} 分鐘前提醒你。',
  },
};
