import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '電話番号を変更',
  value: '会員カードも特典も、これひとつに',
  changeMobileSupportBody:
    'お世話になっております。\n\nアカウントの電話番号を変更したいので、ご対応をお願いします。\n\n新しい電話番号：',
  updateMobileInfo: '新しい番号にコードを送信します。古い番号が登録されているカードも新しい番号に変わります。',
  tellFriends: '友だちにもお知らせください。古い番号に送られたものは、次にその番号を使う人に届きます。',
  newNumber: '新しい番号',
  sendCode: 'コードを送信',
  mobileUpdated: '新しい番号に変更しました',
  mobileCardsUpdated_one: '{{count}}枚のカードにも反映しました',
  mobileCardsUpdated_other: '{{count}}枚のカードにも反映しました',
};
