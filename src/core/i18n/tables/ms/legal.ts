import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: 'Terma dan Syarat',
};
