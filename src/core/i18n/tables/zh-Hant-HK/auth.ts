import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改電話號碼',
};
