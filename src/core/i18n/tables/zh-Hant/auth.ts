import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '變更手機號碼',
  value: '會員卡、優惠與獎賞，一處搞定',
  changeMobileSupportBody: '您好：\n\n我想變更帳號的手機號碼，需要您的協助。\n\n我的新號碼：',
};
