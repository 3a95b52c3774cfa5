import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '地域を追加',
  preferred: '近い国と地域',
  other: 'その他すべて',
};
