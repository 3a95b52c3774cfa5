import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: {
    title: 'Kaedah pembayaran',
  },
};
