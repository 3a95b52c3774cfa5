import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: 'Kunci laluan',
  on: 'Hidup',
  titleDefault: 'Log masuk tanpa kod',
  titleLogout: 'Log masuk semula tanpa kod',
  descriptionDefault: 'Dengan kunci laluan pada telefon ini, anda boleh log masuk dengan {{biometric}}.',
  descriptionLogout: 'Sediakan kunci laluan sebelum keluar, dan log masuk dengan {{biometric}} lain kali.',
  setupAndLogout: 'Sediakan dan log keluar',
  benefitSimpleLabel: 'Mudah',
  benefitSimpleDesc: 'Tidak perlu menunggu kod atau menaip',
  benefitSecureLabel: 'Selamat',
  benefitSecureDesc: 'Tidak boleh diteka atau dicuri dengan tipu helah',
  benefitSpeedyLabel: 'Pantas',
  benefitSpeedyDesc: 'Log masuk dalam sekelip mata',
  biometricGeneric: 'cap jari atau wajah',
  bannerTitle: 'Log masuk tanpa kod',
  bannerMessage: 'Sediakan kunci laluan pada telefon ini',
  bannerButton: 'Sediakan',
  remove: 'Buang kunci laluan?',
  removeMessage: 'Anda akan log masuk dengan kod semula.',
};
