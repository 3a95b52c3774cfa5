import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '加入地區',
  preferred: '鄰近地區',
  other: '所有其他',
};
