import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Halo,\n\nSaya tidak bisa menambahkan kartu ini karena sebagian datanya tidak ada.\n\nKartu: {{cardId}}\nWaktu: {{timestamp}}',
  cta: {
    pricingUnavailable: 'Harga Tidak Tersedia',
    joinNow: 'Gabung',
    renewNow: 'Perpanjang',
    upgradeNow: 'Tingkatkan',
    buyGiftCard: 'Beli Kartu Hadiah',
  },
  notEligibleTitle: 'Anda belum bisa mendapatkan kartu ini',
  offerFailed: 'Pilihan Anda untuk kartu ini tidak dapat diperiksa.',
  membership: {
    newMember: 'Anggota Baru',
    perYearBreakdown: '({{price}}/thn)',
    tenure: {
      year: '/tahun',
      years: '/{{count}} thn',
      annual: 'tahunan',
      months: '/{{count}} bln',
      monthly: 'bulanan',
      days: '/{{count}} hari',
    },
  },
};
