import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: 'Syarat dan Ketentuan',
  termsOfService: 'Ketentuan Layanan',
  privacyPolicy: 'Kebijakan Privasi',
};
