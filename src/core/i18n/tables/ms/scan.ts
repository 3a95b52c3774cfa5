import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'Halakan kamera pada kod',
  failed: 'Kod ini tidak dapat dibuka. Sila cuba lagi.',
  notForPaying: 'Kod ini tidak boleh digunakan untuk membayar.',
};
