import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: 'Edit nama',
  imageLabel: 'Foto profil',
  editAvatar: 'Ubah foto profil',
};
