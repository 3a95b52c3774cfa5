import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'チェックインが必要です',
    message: '先にQRコードを読み取ってチェックインしてください。',
  },
  cardFound: {
    title: 'カードが見つかりました',
    message: 'カードをウォレットに戻しました。',
  },
  cardHeld: {
    title: '追加済みのカードです',
    message: 'このカードはすでにウォレットにあります。',
  },
  cardRefused: 'カードを追加できません',
  notYet: {
    title: 'まだご利用いただけません',
    message: 'この機能はまだOrvikでお使いいただけません。今後のアップデートで追加されます。',
  },
};
