import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '條款及細則',
  termsOfService: '服務條款',
  privacyPolicy: '私隱政策',
};
