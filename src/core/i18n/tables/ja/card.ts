import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'カードを見る',
  wallet: 'ウォレット',
  empty: {
    noCards: {
      title: 'カードはまだありません',
      message: 'カードを追加すると、ここに表示されます。',
    },
  },
  add: 'カードを追加',
  custom: '自作カード',
  one: 'カード',
  new: '新しいカード',
  categories: {
    other: 'その他',
  },
  name: 'カード名',
  number: 'カード番号',
};
