import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: 'Ubah nomor telepon',
  value: 'Semua kartu anggota, penawaran, dan hadiah Anda di satu tempat',
  changeMobileSupportBody:
    'Halo,\n\nSaya ingin mengganti nomor telepon akun saya dan perlu bantuan.\n\nNomor baru saya: ',
};
