import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '已复制',
  copiedValueToClipboard: '已复制 {{value}}',
  notCopied: '未能复制',
  noMatch: '没有匹配的结果',
  savingsPercent: '省 {{percent}}%',
  tabs: { Wallet: '卡包', Discover: '发现', Library: '卡片库', Me: '个人资料' },
  searchCards: '搜索卡片',
  copied: '已复制',
  cannotBeUndone: '此操作无法撤销。',
  tryAgainIn: '请在 {{time}}后重试。',
  areYouSure: '您确定吗？',
  slide: '滑动以确认',
  listSeparator: '、',
  labelled: '{{label}}：{{text}}',
  progress: { loading: '正在加载', success: '已完成', failed: '未能完成' },
  opening: '正在打开…',
  opensAfterThis: '您完成这里的操作后就会打开。',
};
