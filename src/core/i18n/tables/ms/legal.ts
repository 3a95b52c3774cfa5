import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: 'Terma dan Syarat',
  termsOfService: 'Terma Perkhidmatan',
  privacyPolicy: 'Dasar Privasi',
};
