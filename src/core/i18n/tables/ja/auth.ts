import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '電話番号を変更',
  value: '会員カードも特典も、これひとつに',
};
