import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Halo,\n\nSaya tidak bisa menambahkan kartu ini karena sebagian datanya tidak ada.\n\nKartu: {{cardId}}\nWaktu: {{timestamp}}',
  cta: {
    pricingUnavailable: 'Harga tidak tersedia',
    joinNow: 'Gabung',
    renewNow: 'Perpanjang',
    upgradeNow: 'Tingkatkan',
    buyGiftCard: 'Beli kartu hadiah',
  },
  notEligibleTitle: 'Tidak tersedia untuk Anda',
  offerFailed: 'Pilihan Anda untuk kartu ini tidak dapat diperiksa.',
  membership: {
    newMember: 'Anggota baru',
    perYearBreakdown: '{{price}}/thn',
    upgrades: 'Meningkatkan {{card}} Anda.',
    upgradeEnds: 'Kartu itu sudah dibayar hingga {{date}} dan berakhir saat Anda meningkatkannya.',
    tenure: {
      year: '/tahun',
      years: '/{{count}} thn',
      annual: 'tahunan',
      months: '/{{count}} bln',
      monthly: 'bulanan',
      days: '/{{count}} hari',
    },
  },
  alreadyHaveTitle: 'Sudah ada di dompet Anda',
  alreadyHaveMessage: 'Anda sudah memiliki kartu ini. Ingin melihatnya?',
  unavailable: 'Kartu ini tidak dapat dibuka saat ini. Coba lagi.',
  badgesNew: 'Baru',
  reason: { featured: 'Unggulan', popular: 'Populer', recommended: 'Untuk Anda', 'new': 'Baru' },
  search: { resultsCount: '{{count}} kartu ditemukan' },
  seeAll: 'Menampilkan semua kartu kategori ini',
  loading: 'Memuat kartu',
  empty: 'Merek yang dapat Anda ikuti akan muncul di sini.',
};
