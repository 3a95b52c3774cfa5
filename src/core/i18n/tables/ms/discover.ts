import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: 'Terokai',
  emptyTitle: 'Belum ada kandungan',
  emptyText: 'Tarik ke bawah atau ketik “Muat semula” untuk melihat kandungan baharu',
  topics_one: '{{count}} topik untuk diterokai',
  topics_other: '{{count}} topik untuk diterokai',
  topic: {
    forYou: 'Untuk anda',
    newThisWeek: 'Baharu minggu ini',
    nearYou: 'Berdekatan anda',
    yourBrands: 'Jenama anda',
    endingSoon: 'Hampir tamat',
    trending: 'Sohor kini',
  },
};
