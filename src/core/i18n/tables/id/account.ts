import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akun',
  delete: 'Hapus akun',
  logout: 'Keluar',
};
