import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Halo,\n\nSaya tidak bisa menambahkan kartu ini karena sebagian datanya tidak ada.\n\nKartu: {{cardId}}\nWaktu: {{timestamp}}',
};
