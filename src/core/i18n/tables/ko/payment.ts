import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: {
    title: '결제 수단',
  },
};
