import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '變更手機號碼',
  value: '會員卡、優惠與獎賞，一處搞定',
};
