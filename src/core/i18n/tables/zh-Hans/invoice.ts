import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: '需要在发票上注明您的信息吗？',
  reminderSkip: '不需要，继续',
};
