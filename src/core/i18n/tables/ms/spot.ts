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
  cannotCheckIn: 'Tidak dapat daftar masuk',
  checkingIn: 'Sedang daftar masuk',
  invalidCode: 'Kod ini untuk tiket lain.',
  unrecognizedCode: 'Ini bukan kod daftar masuk.',
  venueCodeRequired: 'Sila gunakan kod di pintu masuk tempat acara.',
  locationRequired: 'Lokasi anda diperlukan',
  locationUnavailable: 'Orvik tidak dapat mengesan lokasi anda. Sila semak tetapan dan cuba lagi.',
  unreadableCode: 'Kod ini tidak dapat dibaca di sini.',
  tryDifferentCode: 'Sila guna kod di meja atau stesen anda.',
  checkInFailed: 'Daftar masuk tidak berjaya. Sila cuba lagi.',
  scanTable: 'Imbas kod QR di meja atau stesen anda',
  touchTable: 'Dekatkan bahagian atas telefon anda pada tag. Tiada tag? Batalkan, kemudian imbas kod.',
};
