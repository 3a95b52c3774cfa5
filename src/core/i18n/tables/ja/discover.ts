import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '見つける',
  empty: 'まだ何もありません',
  cardsAvailable: '{{total}}件のカード',
};
