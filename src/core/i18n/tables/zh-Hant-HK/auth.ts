import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改電話號碼',
  value: '會員卡、優惠同獎賞，一個地方睇晒',
  changeMobileSupportBody: '你好：\n\n我想更改戶口的手機號碼，需要你的協助。\n\n我的新號碼：',
};
