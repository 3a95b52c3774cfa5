import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: 'Tambah nilai sekarang' },
  success: {
    doorUnlocked: 'Pintu sudah terbuka',
    takeWhatYouNeed: 'Ambil apa yang anda perlukan. Anda hanya bayar apa yang diambil.',
  },
};
