import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '전화번호 변경',
  value: '멤버십 카드와 혜택, 리워드를 한곳에',
};
