import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即增值' },
  success: {
    doorUnlocked: '門已打開',
    takeWhatYouNeed: '請取出需要的商品，只會收取你拿走的部分。',
  },
};
