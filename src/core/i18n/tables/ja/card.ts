import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'カードを見る',
  wallet: 'ウォレット',
  empty: {
    noCards: { title: 'カードはまだありません', message: 'カードを追加すると、ここに表示されます。' },
    noResults: { title: 'カードが見つかりません', message: '「{{term}}」に一致するカードはありません。' },
  },
  add: 'カードを追加',
  custom: '自作カード',
  one: 'カード',
  'new': '新しいカード',
  categories: { other: 'その他', all: 'すべて' },
  name: 'カード名',
  number: 'カード番号',
  refusals: {
    limitReached: 'このカードはこれ以上追加できません。',
    excluded: 'お持ちのカードと一緒には利用できません。',
    nothingToRenew: '現在更新できるカードはありません。',
    nothingToUpgrade: 'このカードにアップグレードできるカードはありません。',
  },
  ended: { gone: 'カードを利用できません', recalled: 'カードが取り消されました', inconsistent: '問題が発生しました' },
  sentBy: '{{brand}}からカードが届いています',
  unknownBrand: '不明',
  expired: '期限切れ',
  list: {
    count: 'カード{{count}}枚',
    unread: '新着{{count}}件',
    cardItemHint: 'カードを開きます',
    searchPlaceholder: 'カードを検索',
    scan: 'コードをスキャン',
    showSmall: 'カードを小さく表示',
    showBig: 'カードを大きく表示',
    loading: 'カードを読み込んでいます',
  },
  actions: { pinToTop: '一番上に固定', repinToTop: '一番上へ移動', unpinFromTop: '固定を解除' },
  join: '入会日',
  expire: '有効期限',
  code: 'カードのコード',
  steps: {
    payment: {
      title: 'カードを有効にする',
      message: 'お支払いが済むとすぐにカードを使えます。',
      activateNow: '今すぐ有効にする',
    },
  },
};
