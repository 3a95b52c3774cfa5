import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'リマインドする',
  shareMore: 'ほかの人にも共有',
};
