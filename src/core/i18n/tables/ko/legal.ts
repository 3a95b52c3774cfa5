import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '이용약관',
};
