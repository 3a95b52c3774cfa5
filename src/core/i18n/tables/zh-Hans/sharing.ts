import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: '提醒',
  shareMore: '分享给更多人',
};
