import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: 'Isi ulang sekarang' },
};
