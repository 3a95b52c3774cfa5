import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: 'このページを開けませんでした',
  shareTitle: 'このページを共有',
  shareMessage: 'こちらをご覧ください：{{url}}',
  share: '共有',
  openOutside: 'ブラウザで開く',
  hideToolbar: 'ツールバーを隠す',
  holdToClose: '長押しで閉じる',
  startPage: '最初のページ',
  bagWithCount: 'バッグ、{{count}}点',
};
