import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: 'Foto Anda',
  edit: 'Sesuaikan foto',
  take: 'Ambil foto',
  chooseFromGallery: 'Pilih foto',
  remove: 'Hapus foto',
  unreadable: 'Gambar ini tidak dapat dibuka. Pilih gambar lain.',
};
