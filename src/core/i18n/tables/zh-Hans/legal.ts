import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '条款与条件',
};
