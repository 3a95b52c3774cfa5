import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即增值' },
};
