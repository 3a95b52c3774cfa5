import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: 'Isi ulang sekarang' },
  success: {
    doorUnlocked: 'Pintunya terbuka',
    takeWhatYouNeed: 'Ambil yang Anda perlukan. Anda hanya membayar yang diambil.',
  },
};
