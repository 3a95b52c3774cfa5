import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: 'Sunting nama',
  imageLabel: 'Gambar profil',
  editAvatar: 'Tukar gambar profil',
};
