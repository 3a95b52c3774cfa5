import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'Silakan pilih: {{category}}',
  removePiece: 'Hapus yang ini',
  addPiece: 'Tambah satu lagi',
  chosen: 'Dipilih',
};
