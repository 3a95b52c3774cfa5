import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '地域を追加',
};
