import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '新增地區',
  preferred: '附近',
  other: '其他所有',
};
