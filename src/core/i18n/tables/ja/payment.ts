import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: {
    title: 'お支払い方法',
  },
};
