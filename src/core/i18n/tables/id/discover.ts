import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: 'Jelajahi',
  emptyTitle: 'Belum ada konten',
  emptyText: 'Tarik ke bawah atau ketuk “Muat ulang” untuk melihat konten baru',
  topics_one: '{{count}} topik untuk dijelajahi',
  topics_other: '{{count}} topik untuk dijelajahi',
  topic: {
    forYou: 'Untuk Anda',
    newThisWeek: 'Baru minggu ini',
    nearYou: 'Di dekat Anda',
    yourBrands: 'Merek Anda',
    endingSoon: 'Segera berakhir',
    trending: 'Sedang tren',
  },
};
