import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'Arahkan kamera ke kode',
  notForPaying: 'Kode ini tidak bisa dipakai untuk membayar.',
  scanOrvikCode: 'Arahkan kamera ke kode merek',
  scannedQrCodeTitle: 'Kode QR',
  scannedBarcodeTitle: 'Kode batang',
  qrCodeErrorTitle: 'Kode ini tidak dapat digunakan',
  damagedCode: 'Kode ini tidak valid. Mungkin rusak atau sudah tidak berlaku.',
  reading: 'Membaca kode…',
  detected: 'Kode ditemukan. Ketuk untuk memakainya.',
  undetected: 'Kode tidak ditemukan',
  imageUndetected:
    'Tidak ada kode yang terbaca di gambar ini. Coba gambar dengan kode yang lebih jelas dan lebih besar.',
  unavailable: 'Kamera sedang tidak dapat digunakan. Anda dapat memilih gambar kodenya.',
  noCamera: { title: 'Kamera tidak ditemukan', message: 'Anda dapat memilih gambar kodenya.' },
  usePhoto: 'Pilih gambar',
  torchOn: 'Nyalakan lampu',
  torchOff: 'Matikan lampu',
  nfcTitle: 'Siap memindai',
  nfcSubtitle: 'Dekatkan bagian atas ponsel Anda ke tag.',
  nfcError: 'Tag tidak terbaca. Silakan coba lagi.',
  nfcOff: 'NFC nonaktif. Pindai kodenya saja.',
};
