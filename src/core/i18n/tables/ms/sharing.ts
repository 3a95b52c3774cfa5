import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'Ingatkan',
  shareMore: 'Kongsi dengan lebih ramai orang',
};
