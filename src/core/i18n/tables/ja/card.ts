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
  refusals: {
    limitReached: 'このカードはこれ以上追加できません。',
    excluded: 'お持ちのカードと一緒には利用できません。',
    nothingToRenew: '現在更新できるカードはありません。',
    nothingToUpgrade: 'このカードにアップグレードできるカードはありません。',
  },
  ended: {
    gone: 'カードを利用できません',
    recalled: 'カードが取り消されました',
    inconsistent: '問題が発生しました',
  },
  sentBy: '{{brand}}からカードが届いています',
};
