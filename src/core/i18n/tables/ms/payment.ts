import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: 'Kaedah pembayaran' },
  payAmount: 'Bayar {{amount}}',
  successToast: 'Pembayaran berjaya',
  errorTitle: 'Pembayaran tidak dibuat',
  refusals: {
    noMethods: 'Tiada kaedah pembayaran tersedia',
    noPricing: 'Maklumat harga kad ini tidak tersedia',
    noCurrency: 'Harga kad ini belum ditetapkan dengan betul. Cuba lagi nanti.',
    twoCurrencies: 'Kad ini dijual dalam mata wang berbeza. Sila beli satu demi satu.',
    noTarget: 'Kad untuk diperbaharui atau dinaik taraf tidak ditemui. Cuba lagi nanti.',
    signedOut: 'Sila log masuk untuk melengkapkan pembayaran',
    notForSale: 'Keahlian ini tidak boleh dibeli sekarang.',
  },
  paymentSuccessful: 'Pembayaran berjaya',
  paymentFailed: 'Pembayaran gagal',
  processingOrder: 'Memproses pembayaran anda',
  stillProcessing: 'Masih diproses. Anda boleh tutup ini, kami akan maklumkan hasilnya.',
  processingPayToLabel: 'Membayar',
  request: { merchantFallback: 'kedai' },
};
