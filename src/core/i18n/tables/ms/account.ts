import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akaun',
  delete: 'Padam akaun',
  logout: 'Log keluar',
  support: 'Sokongan',
  deleteRequestBody:
    'Helo,\n\nSila padamkan akaun saya. Saya masih mempunyai keahlian berikut:\n\n{{memberships}}\n\nTerima kasih.',
  noPhone: 'Tiada nombor telefon',
  verified: 'Disahkan',
  network: 'Sambungan',
  online: 'Dalam talian',
  offline: 'Luar talian',
  appSettings: 'Tetapan aplikasi',
  logoutConfirm: 'Log keluar?',
  unsentTitle: 'Belum semuanya disimpan',
  unsentMessage_one:
    '{{count}} perkara yang anda ubah atau guna di sini belum dapat dihantar. Jika anda log keluar sekarang, perkara itu akan hilang.',
  unsentMessage_other:
    '{{count}} perkara yang anda ubah atau guna di sini belum dapat dihantar. Jika anda log keluar sekarang, semuanya akan hilang.',
  staySignedIn: 'Kekal log masuk',
  logoutAnyway: 'Log keluar juga',
  appVersion: 'Versi {{version}}',
  noData: 'Maklumat anda belum dimuatkan.',
  confirmDelete: 'Padam akaun anda?',
  confirmDeleteMessage: 'Kad, tawaran dan semua yang anda simpan dalam Orvik akan hilang selama-lamanya.',
  leaving: 'Yang akan turut dipadam',
  requiresVerification: 'Masih ada keahlian yang aktif',
  activeMemberships: 'Hubungi kami. Kami akan menyelesaikannya bersama anda sebelum memadamkan akaun.',
  requestDelete: 'Minta pemadaman',
  notChecked: 'Keahlian anda tidak dapat disemak, jadi tiada apa-apa yang dipadam.',
  openPayment: 'Ada pembayaran yang belum selesai. Sila cuba lagi dalam beberapa minit.',
};
