import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'Arahkan kamera ke kode',
  failed: 'Kode ini tidak dapat dibuka. Silakan coba lagi.',
  notForPaying: 'Kode ini tidak bisa dipakai untuk membayar.',
};
