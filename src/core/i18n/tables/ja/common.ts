import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: 'コピーしました',
  copiedValueToClipboard: '{{value}}をコピーしました',
  notCopied: 'コピーできませんでした',
  noMatch: '一致する項目がありません',
  savingsPercent: '{{percent}}%お得',
  tabs: { Wallet: 'ウォレット', Discover: '見つける', Library: 'カード一覧', Me: 'プロフィール' },
  searchCards: 'カードを検索',
  copied: 'コピーしました',
  cannotBeUndone: 'この操作は取り消せません。',
  tryAgainIn: '{{time}}後にもう一度お試しください。',
  areYouSure: 'よろしいですか？',
  slide: 'スライドして確定',
  listSeparator: '、',
  labelled: '{{label}}：{{text}}',
  progress: { loading: '読み込み中', success: '完了しました', failed: 'できませんでした' },
  opening: '開いています…',
  opensAfterThis: 'ここでの操作が終わると開きます。',
};
