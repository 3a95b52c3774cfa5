import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'Sila pilih: {{category}}',
  removePiece: 'Buang yang ini',
  addPiece: 'Tambah satu lagi',
  chosen: 'Dipilih',
};
