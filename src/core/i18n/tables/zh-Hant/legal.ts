import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '條款與細則',
  termsOfService: '服務條款',
  privacyPolicy: '隱私權政策',
};
