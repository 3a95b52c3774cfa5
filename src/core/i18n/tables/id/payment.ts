import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: 'Metode pembayaran' },
  payAmount: 'Bayar {{amount}}',
  successToast: 'Pembayaran berhasil',
  errorTitle: 'Pembayaran tidak dilakukan',
  refusals: {
    noMethods: 'Tidak ada metode pembayaran yang tersedia',
    noPricing: 'Informasi harga kartu ini tidak tersedia',
    noCurrency: 'Harga kartu ini belum diatur dengan benar. Coba lagi nanti.',
    twoCurrencies: 'Kartu ini dijual dalam mata uang yang berbeda. Belilah satu per satu.',
    noTarget: 'Kartu yang akan diperpanjang atau ditingkatkan tidak ditemukan. Coba lagi nanti.',
    signedOut: 'Silakan masuk untuk menyelesaikan pembayaran',
    notForSale: 'Keanggotaan ini tidak dapat dibeli saat ini.',
  },
  paymentSuccessful: 'Pembayaran berhasil',
  paymentFailed: 'Pembayaran gagal',
  processingOrder: 'Memproses pembayaran Anda',
  stillProcessing: 'Masih diproses. Anda dapat menutup ini, kami akan memberi tahu hasilnya.',
  processingPayToLabel: 'Membayar',
  request: { merchantFallback: 'toko' },
};
