import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '條款與細則',
};
