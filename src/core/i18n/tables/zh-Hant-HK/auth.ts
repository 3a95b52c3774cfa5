import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改電話號碼',
  value: '會員卡、優惠同獎賞，一個地方睇晒',
};
