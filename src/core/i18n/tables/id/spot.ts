import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: 'Check-in',
  checkOut: 'Check-out',
  checkOutPrompt: 'Check-out dari {{spotName}}?',
  thisPlace: 'lokasi ini',
  checkedInAt: 'Check-in: {{date}}',
  checkInFailedTitle: 'Check-in gagal',
  checkOutFailedTitle: 'Check-out gagal',
  nfcCheckInRetry: 'Silakan coba lagi.',
};
