import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: 'Terokai',
  cardsAvailable: '{{total}} kad tersedia',
  emptyTitle: 'Belum Ada Kandungan',
  emptyText: 'Tarik ke bawah atau ketik segar semula untuk melihat kandungan baharu',
  topics_one: '{{count}} topik untuk diterokai',
  topics_other: '{{count}} topik untuk diterokai',
};
