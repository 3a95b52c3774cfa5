import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '已複製',
  copiedValueToClipboard: '已複製 {{value}}',
  notCopied: '無法複製',
  noMatch: '沒有符合的結果',
  savingsPercent: '省 {{percent}}%',
  tabs: { Wallet: '卡包', Discover: '探索', Library: '卡片庫', Me: '個人資料' },
  searchCards: '搜尋卡片',
  copied: '已複製',
  cannotBeUndone: '此動作無法復原。',
  tryAgainIn: '請在 {{time}}後再試一次。',
  areYouSure: '確定嗎？',
  slide: '滑動以確認',
  listSeparator: '、',
  labelled: '{{label}}：{{text}}',
  progress: { loading: '正在載入', success: '已完成', failed: '未能完成' },
  opening: '正在開啟…',
  opensAfterThis: '你完成這裡的操作後就會開啟。',
};
