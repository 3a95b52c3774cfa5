import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: 'Foto anda',
  edit: 'Laraskan foto',
  take: 'Ambil foto',
  chooseFromGallery: 'Pilih foto',
  remove: 'Buang foto',
  unreadable: 'Gambar ini tidak dapat dibuka. Sila pilih gambar lain.',
};
