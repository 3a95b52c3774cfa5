import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '복사했어요',
  copiedValueToClipboard: '{{value}} 복사됨',
};
