import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '新增地區',
};
