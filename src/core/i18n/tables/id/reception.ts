import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: 'Kode verifikasi tidak masuk',
    supportEmailBody: 'Halo,\n\nSaya mencoba masuk, tetapi kode verifikasi tidak kunjung datang. Mohon bantuannya.',
    title: 'Kami mengirim kode lewat {{channel}}',
    code: 'Kode verifikasi',
    codeHint: 'Masukkan {{length}} digit kode verifikasi',
    verify: 'Verifikasi',
    resendCountdown: 'Kode baru dalam {{time}}',
    resendCode: 'Minta kode baru',
    resendVia: 'Perlu kode baru?',
    smsChannel: 'SMS',
    whatsappChannel: 'WhatsApp',
    voiceChannel: 'panggilan telepon',
    contactSupport: 'Hubungi dukungan',
    termsAgreement: 'Dengan melanjutkan, Anda menyetujui',
    and: 'dan',
    errors: {
      invalidCodeFormat: 'Masukkan kelima digit kode.',
      cardProcessingError: 'Nomor Anda sudah terkonfirmasi, tetapi kartu Anda belum bisa dibuka. Silakan coba lagi.',
    },
  },
  start: {
    subtitle: 'Mulai dengan nomor ponsel Anda',
    mobile: 'Nomor ponsel',
    unsure: 'Nomor ini tampaknya belum benar. Periksa lagi, atau tetap lanjutkan.',
    passkey: 'Masuk dengan kunci sandi',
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
    privacy: 'Hanya merek yang kartunya Anda daftarkan yang dapat melihat ini.',
    submit: 'Buka dompet saya',
    title: 'Salam kenal',
    description: 'Kenalkan diri Anda. Merek menyapa dengan nama Anda, dan formulirnya terisi sendiri.',
  },
};
