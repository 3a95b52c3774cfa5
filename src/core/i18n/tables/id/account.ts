import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akun',
  delete: 'Hapus akun',
  logout: 'Keluar',
  support: 'Bantuan',
  deleteRequestBody:
    'Halo,\n\nMohon hapus akun saya. Saya masih memiliki keanggotaan berikut:\n\n{{memberships}}\n\nTerima kasih.',
  noPhone: 'Tidak ada nomor telepon',
  verified: 'Terverifikasi',
  network: 'Koneksi',
  online: 'Tersambung',
  offline: 'Terputus',
  appSettings: 'Pengaturan aplikasi',
  logoutConfirm: 'Keluar dari akun?',
  unsentTitle: 'Belum semuanya tersimpan',
  unsentMessage_one:
    '{{count}} hal yang Anda ubah atau pakai di sini belum bisa dikirim. Jika Anda keluar sekarang, hal itu hilang.',
  unsentMessage_other:
    '{{count}} hal yang Anda ubah atau pakai di sini belum bisa dikirim. Jika Anda keluar sekarang, semuanya hilang.',
  staySignedIn: 'Jangan keluar',
  logoutAnyway: 'Keluar saja',
  appVersion: 'Versi {{version}}',
  noData: 'Data Anda belum dimuat.',
  confirmDelete: 'Hapus akun Anda?',
  confirmDeleteMessage: 'Kartu, penawaran, dan semua yang Anda simpan di Orvik akan hilang selamanya.',
  leaving: 'Yang ikut terhapus',
  requiresVerification: 'Masih ada keanggotaan yang aktif',
  activeMemberships: 'Hubungi kami. Kami akan menyelesaikannya bersama Anda sebelum menghapus akun.',
  requestDelete: 'Minta penghapusan',
  notChecked: 'Keanggotaan Anda tidak dapat diperiksa, jadi tidak ada yang dihapus.',
  openPayment: 'Ada pembayaran yang belum selesai. Coba lagi dalam beberapa menit.',
};
