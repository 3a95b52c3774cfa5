import type { Texts } from '../en/table';

export const status: Texts<'status'> = {
  active: 'Aktif',
  scheduled: 'Belum bermula',
  transferring: 'Sedang diberikan',
  transferred: 'Telah diberikan',
  redeemed: 'Telah digunakan',
  fullyRedeemed: 'Telah habis digunakan',
  cancelled: 'Dibatalkan',
  expired: 'Tamat',
};
