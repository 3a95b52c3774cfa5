import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: 'Edit nama',
  imageLabel: 'Foto profil',
  editAvatar: 'Edit foto profil',
  memberSince: 'Anggota sejak {{year}}',
  memberFor_one: 'Anggota selama {{count}} tahun',
  memberFor_other: 'Anggota selama {{count}} tahun',
  photoOf: 'Foto profil {{name}}',
  zoomHint: 'Tarik ke bawah untuk memperbesar',
  paymentMethods: 'Metode pembayaran',
  regions: 'Negara di Jelajahi',
  accountHint: 'Nomor telepon, bantuan, keluar',
  arriving: 'Profil Anda akan segera tampil di sini.',
};
