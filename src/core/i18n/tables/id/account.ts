import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akun',
  delete: 'Hapus akun',
  logout: 'Keluar',
  support: 'Bantuan',
  deleteRequestBody:
    'Halo,\n\nMohon hapus akun saya. Saya masih memiliki keanggotaan berikut:\n\n{{memberships}}\n\nTerima kasih.',
};
