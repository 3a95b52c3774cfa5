import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Helo,\n\nSaya tidak dapat menambah kad ini kerana sebahagian butirannya tiada.\n\nKad: {{cardId}}\nMasa: {{timestamp}}',
  cta: {
    pricingUnavailable: 'Harga Tidak Tersedia',
    joinNow: 'Sertai',
    renewNow: 'Perbaharui',
    upgradeNow: 'Naik taraf',
    buyGiftCard: 'Beli Kad Hadiah',
  },
  notEligibleTitle: 'Anda tidak boleh mendapatkan kad ini sekarang',
  offerFailed: 'Pilihan anda untuk kad ini tidak dapat disemak.',
  membership: {
    newMember: 'Ahli Baharu',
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
