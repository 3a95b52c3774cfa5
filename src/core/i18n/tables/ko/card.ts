import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '카드 보기',
};
