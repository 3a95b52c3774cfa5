import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '전화번호 변경',
};
