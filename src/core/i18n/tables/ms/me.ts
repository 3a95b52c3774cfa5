import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: 'Sunting nama',
  imageLabel: 'Gambar profil',
  editAvatar: 'Sunting gambar profil',
  memberSince: 'Ahli sejak {{year}}',
  memberFor_one: 'Ahli selama {{count}} tahun',
  memberFor_other: 'Ahli selama {{count}} tahun',
  photoOf: 'Gambar profil {{name}}',
  zoomHint: 'Tarik ke bawah untuk melihatnya lebih besar',
  paymentMethods: 'Kaedah pembayaran',
  regions: 'Negara dalam Terokai',
  accountHint: 'Nombor telefon, bantuan, log keluar',
  arriving: 'Profil anda akan dipaparkan di sini sebentar lagi.',
};
