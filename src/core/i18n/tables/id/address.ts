import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: 'Lantai',
};
