import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: '영수증에 정보를 넣을까요?',
  reminderSkip: '없이 계속',
};
