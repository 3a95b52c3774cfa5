import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: 'コピーしました',
  copiedValueToClipboard: '{{value}} をコピーしました',
};
