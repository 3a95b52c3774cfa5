import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: '다시 알리기',
  shareMore: '더 많은 사람과 공유',
};
