import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: {
    title: '付款方式',
  },
};
