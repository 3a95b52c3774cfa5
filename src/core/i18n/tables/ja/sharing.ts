import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'リマインドする',
  shareMore: 'ほかの人にも共有',
  waitingForAcceptance: '受け取り待ちです',
  recall: '取り戻す',
  recallTitle: 'カードを取り戻しますか？',
  recallCardMessage: '取り戻すと、{{name}}さんはこのカードを受け取れなくなります。',
  recallFailed: 'カードを取り戻せませんでした。後でもう一度お試しください。',
  title: '共有',
  messages: { transfer: { item: '{{recipientName}}さん、{{name}}が Orvik であなたを待っています：{{url}}' } },
  fallbackRecipient: '受け取る人',
  callPrompt: '{{name}}さんに電話',
  notYet: 'まだ譲渡できません。',
};
