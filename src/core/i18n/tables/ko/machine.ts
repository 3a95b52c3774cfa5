import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '지금 충전' },
  success: {
    doorUnlocked: '문이 열렸어요',
    takeWhatYouNeed: '필요한 것을 꺼내 주세요. 꺼낸 만큼만 결제돼요.',
  },
};
