import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: 'Daftar masuk',
  checkOut: 'Daftar keluar',
  checkOutPrompt: 'Daftar keluar dari {{spotName}}?',
  thisPlace: 'lokasi ini',
  checkedInAt: 'Daftar masuk: {{date}}',
  checkInFailedTitle: 'Daftar masuk gagal',
  checkOutFailedTitle: 'Daftar keluar gagal',
  nfcCheckInRetry: 'Sila cuba lagi.',
};
