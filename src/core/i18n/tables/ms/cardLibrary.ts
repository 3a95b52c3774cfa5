import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Helo,\n\nSaya tidak dapat menambah kad ini kerana sebahagian butirannya tiada.\n\nKad: {{cardId}}\nMasa: {{timestamp}}',
  cta: {
    pricingUnavailable: 'Harga tidak tersedia',
    joinNow: 'Sertai',
    renewNow: 'Perbaharui',
    upgradeNow: 'Naik taraf',
    buyGiftCard: 'Beli kad hadiah',
  },
  notEligibleTitle: 'Tidak tersedia untuk anda',
  offerFailed: 'Pilihan anda untuk kad ini tidak dapat disemak.',
  membership: {
    newMember: 'Ahli baharu',
    perYearBreakdown: '{{price}}/thn',
    upgrades: 'Menaik taraf {{card}} anda.',
    upgradeEnds: 'Kad itu telah dibayar hingga {{date}} dan tamat apabila anda menaik taraf.',
    tenure: {
      year: '/tahun',
      years: '/{{count}} thn',
      annual: 'tahunan',
      months: '/{{count}} bln',
      monthly: 'bulanan',
      days: '/{{count}} hari',
    },
  },
  alreadyHaveTitle: 'Sudah ada dalam dompet anda',
  alreadyHaveMessage: 'Anda sudah mempunyai kad ini. Mahu melihatnya?',
  unavailable: 'Kad ini tidak dapat dibuka sekarang. Sila cuba lagi.',
  badgesNew: 'Baharu',
  reason: { featured: 'Pilihan utama', popular: 'Popular', recommended: 'Untuk anda', 'new': 'Baharu' },
  search: { resultsCount: '{{count}} kad ditemui' },
  seeAll: 'Memaparkan semua kad kategori ini',
  loading: 'Memuatkan kad',
  empty: 'Jenama yang boleh anda sertai akan dipaparkan di sini.',
};
