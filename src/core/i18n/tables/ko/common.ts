import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '복사했어요',
  copiedValueToClipboard: '{{value}} 복사됨',
  noMatch: '일치하는 항목이 없습니다',
  savingsPercent: '{{percent}}% 절약',
};
