import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: 'Ubah nomor telepon',
  value: 'Semua kartu anggota, penawaran, dan hadiah di satu tempat',
  changeMobileSupportBody:
    'Halo,\n\nSaya ingin mengganti nomor telepon akun saya dan perlu bantuan.\n\nNomor baru saya: ',
  updateMobileInfo: 'Kami akan mengirim kode ke nomor baru Anda. Kartu dengan nomor lama ikut diperbarui.',
  tellFriends: 'Beri tahu juga teman Anda: yang dikirim ke nomor lama akan sampai ke pemilik barunya.',
  newNumber: 'Nomor baru',
  sendCode: 'Kirim kode',
  mobileUpdated: 'Nomor baru Anda sudah aktif',
  mobileCardsUpdated_one: '{{count}} kartu ikut diperbarui',
  mobileCardsUpdated_other: '{{count}} kartu ikut diperbarui',
};
