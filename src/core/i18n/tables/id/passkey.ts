import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: 'Kunci sandi',
  on: 'Aktif',
  titleDefault: 'Masuk tanpa kode',
  titleLogout: 'Lain kali masuk tanpa kode',
  descriptionDefault: 'Dengan kunci sandi di ponsel ini, Anda bisa masuk dengan {{biometric}}.',
  descriptionLogout: 'Atur kunci sandi sebelum keluar, lalu masuk dengan {{biometric}} lain kali.',
  setupAndLogout: 'Atur dan keluar',
  benefitSimpleLabel: 'Mudah',
  benefitSimpleDesc: 'Tanpa menunggu kode, tanpa mengetik',
  benefitSecureLabel: 'Aman',
  benefitSecureDesc: 'Tidak bisa ditebak atau dicuri dengan tipuan',
  benefitSpeedyLabel: 'Cepat',
  benefitSpeedyDesc: 'Masuk dalam sekejap',
  biometricGeneric: 'sidik jari atau wajah',
  bannerTitle: 'Masuk tanpa kode',
  bannerMessage: 'Atur kunci sandi di ponsel ini',
  bannerButton: 'Atur',
  remove: 'Hapus kunci sandi?',
  removeMessage: 'Anda akan kembali masuk dengan kode.',
};
