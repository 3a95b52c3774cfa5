import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '둘러보기',
  empty: '아직 아무것도 없어요',
  cardsAvailable: '카드 {{total}}개',
};
