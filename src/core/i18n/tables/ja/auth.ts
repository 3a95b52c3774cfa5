import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '電話番号を変更',
  value: '会員カードも特典も、これひとつに',
  changeMobileSupportBody:
    'お世話になっております。\n\nアカウントの電話番号を変更したいので、ご対応をお願いします。\n\n新しい電話番号：',
};
