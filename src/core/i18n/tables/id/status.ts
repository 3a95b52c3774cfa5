import type { Texts } from '../en/table';

export const status: Texts<'status'> = {
  active: 'Aktif',
  scheduled: 'Belum dimulai',
  transferring: 'Sedang diberikan',
  transferred: 'Sudah diberikan',
  redeemed: 'Sudah dipakai',
  fullyRedeemed: 'Habis dipakai',
  cancelled: 'Dibatalkan',
  expired: 'Berakhir',
};
