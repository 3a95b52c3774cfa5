import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '探索',
  empty: '呢度仲未有內容',
  cardsAvailable: '共 {{total}} 張卡可選',
};
