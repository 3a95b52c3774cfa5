import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'Halakan kamera pada kod',
  notForPaying: 'Kod ini tidak boleh digunakan untuk membayar.',
  scanOrvikCode: 'Halakan kamera pada kod jenama',
  scannedQrCodeTitle: 'Kod QR',
  scannedBarcodeTitle: 'Kod bar',
  qrCodeErrorTitle: 'Kod ini tidak boleh digunakan',
  damagedCode: 'Kod ini tidak sah. Mungkin rosak atau telah tamat tempoh.',
  reading: 'Membaca kod…',
  detected: 'Kod ditemui. Ketik untuk menggunakannya.',
  undetected: 'Tiada kod ditemui',
  imageUndetected:
    'Tiada kod yang boleh dibaca dalam gambar ini. Cuba gambar yang menunjukkan kod dengan lebih jelas dan besar.',
  unavailable: 'Kamera tidak boleh digunakan sekarang. Anda boleh memilih gambar kod itu.',
  noCamera: { title: 'Tiada kamera ditemui', message: 'Anda boleh memilih gambar kod itu.' },
  usePhoto: 'Pilih gambar',
  torchOn: 'Hidupkan lampu',
  torchOff: 'Matikan lampu',
  nfcTitle: 'Sedia untuk mengimbas',
  nfcSubtitle: 'Dekatkan bahagian atas telefon anda pada tag.',
  nfcError: 'Tag tidak dapat dibaca. Sila cuba lagi.',
  nfcOff: 'NFC dimatikan. Imbas kodnya sahaja.',
};
