import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: 'Kode verifikasi tidak masuk',
    supportEmailBody: 'Halo,\n\nSaya mencoba masuk, tetapi kode verifikasi tidak kunjung datang. Mohon bantuannya.',
    title: 'Kami mengirim kode lewat {{channel}}',
    code: 'Kode verifikasi',
    codeHint: 'Masukkan {{length}} digit kode verifikasi',
    verify: 'Verifikasi',
    checking: 'Memeriksa kode Anda',
    resendCountdown: 'Kode baru dalam {{time}}',
    resendCode: 'Tidak menerima kode?',
    resendVia: 'Kirim kode baru lewat',
    smsChannel: 'SMS',
    whatsappChannel: 'WhatsApp',
    voiceChannel: 'panggilan telepon',
    contactSupport: 'Hubungi dukungan',
    termsAgreement: 'Dengan melanjutkan, Anda menyetujui',
    and: 'dan',
    errors: {
      invalidCodeFormat: 'Masukkan kelima digit kode.',
    },
  },
  start: {
    prompt: 'Masukkan nomor ponsel untuk mulai',
    mobile: 'Nomor ponsel',
    country: 'Kode negara',
    unsure: 'Nomor ini tampak tidak biasa. Periksa lagi, atau tetap lanjutkan.',
    passkey: 'Masuk dengan passkey',
  },
  valueProp: {
    headline: 'Satu dompet untuk semua kartu',
    subheadline: 'Kumpulkan, temukan, dan belanja di merek favorit',
    cta: 'Siapkan dompet saya',
    ctaHint: 'Lanjut ke profil Anda',
  },
  values: {
    card: 'Kartu',
    discover: 'Jelajahi',
    shopping: 'Belanja',
  },
  profile: {
    setupDiscoveryPart1: 'Salam kenal',
    setupDiscoveryPart2: 'Siapa nama Anda?',
    setupDiscoveryDescription: 'Merek akan menyapa Anda dengan nama ini, dan formulir terisi otomatis.',
    privacy: 'Hanya merek yang kartunya Anda daftarkan yang dapat melihat ini.',
    submit: 'Buka dompet saya',
  },
};
