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
  inYourName: {
    code: 'このコードにあなたの代わりの操作を許可しますか？',
    link: 'このリンクにあなたの代わりの操作を許可しますか？',
    page: 'このページにあなたの代わりの操作を許可しますか？',
    read: '{{name}}にあるあなたの情報を読み取ろうとしています。提供元を信頼できる場合だけ許可してください。',
    change: '{{name}}の内容を変更しようとしています。提供元を信頼できる場合だけ許可してください。',
    trust: '提供元を信頼できる場合だけ許可してください。',
    prompt: 'ご本人であることを確認',
  },
  notByCodes: {
    title: 'コードやリンクからはできません',
    message: 'この操作は、ご自身で行った場合にのみ実行されます。',
  },
  toBeScanned: {
    title: 'このコードをOrvikでスキャンしてください',
    message: 'コードの前にいるときだけ使えます。',
  },
  notYet: {
    title: 'まだご利用いただけません',
    message: 'この機能はまだOrvikでお使いいただけません。今後のアップデートで追加されます。',
  },
  notFromOutside: {
    title: '開けません',
    message: 'コード、リンク、ブランドのページからは、Orvikのこの画面を開けません。',
  },
  failures: {
    input: '入力内容をご確認のうえ、もう一度お試しください',
    context: '必要な情報を読み込めませんでした。もう一度お試しください。',
    rule: '現在この操作はご利用いただけません',
    permission: 'この操作を行う権限がありません',
    network: 'ネットワークに接続できませんでした。接続を確認して、もう一度お試しください。',
    system: 'システムエラーが発生しました。しばらくしてからお試しください。',
  },
};
