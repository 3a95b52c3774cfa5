import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '已複製',
  copiedValueToClipboard: '已複製 {{value}}',
  noMatch: '沒有符合的結果',
  savingsPercent: '慳 {{percent}}%',
};
