import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: 'コピーしました',
  copiedValueToClipboard: '{{value}} をコピーしました',
  noMatch: '一致する項目がありません',
  savingsPercent: '{{percent}}%お得',
};
