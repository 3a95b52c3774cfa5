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
  cannotCheckIn: 'Tidak dapat check-in',
  checkingIn: 'Sedang check-in',
  invalidCode: 'Kode ini untuk tiket lain.',
  unrecognizedCode: 'Ini bukan kode check-in.',
  venueCodeRequired: 'Gunakan kode di pintu masuk tempat acara.',
  locationRequired: 'Lokasi Anda diperlukan',
  locationUnavailable: 'Orvik tidak dapat menemukan lokasi Anda. Periksa pengaturan, lalu coba lagi.',
  unreadableCode: 'Kode ini tidak dapat dibaca di sini.',
  tryDifferentCode: 'Silakan pakai kode di meja atau tempat Anda.',
  checkInFailed: 'Check-in belum berhasil. Silakan coba lagi.',
  scanTable: 'Pindai kode QR di meja atau tempat Anda',
  touchTable: 'Dekatkan bagian atas ponsel Anda ke tag. Tidak ada tag? Batalkan, lalu pindai kodenya.',
};
