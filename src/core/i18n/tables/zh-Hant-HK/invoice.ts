import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: '要在收據上註明你的資料嗎？',
  reminderSkip: '不用，繼續',
};
