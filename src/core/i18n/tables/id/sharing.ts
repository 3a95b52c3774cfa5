import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'Ingatkan',
  shareMore: 'Bagikan ke lebih banyak orang',
};
