import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '지금 충전' },
};
