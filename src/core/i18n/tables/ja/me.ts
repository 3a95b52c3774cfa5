import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '名前を編集',
  imageLabel: 'プロフィール写真',
  editAvatar: 'プロフィール写真を編集',
  memberSince: '{{year}}年から会員',
  memberFor_one: '会員歴{{count}}年',
  memberFor_other: '会員歴{{count}}年',
  photoOf: '{{name}}さんのプロフィール写真',
  zoomHint: '下にドラッグすると大きく表示されます',
  paymentMethods: 'お支払い方法',
  regions: '「見つける」の国と地域',
  accountHint: '電話番号、ヘルプ、ログアウト',
  arriving: 'まもなくプロフィールが表示されます。',
};
