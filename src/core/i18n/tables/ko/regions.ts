import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '지역 추가',
};
