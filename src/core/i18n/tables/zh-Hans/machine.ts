import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即充值' },
  success: {
    doorUnlocked: '门已打开',
    takeWhatYouNeed: '请取出所需商品，只按取走的商品收费。',
  },
};
