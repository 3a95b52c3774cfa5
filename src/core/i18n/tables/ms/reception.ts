import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: 'Kod pengesahan tidak diterima',
    supportEmailBody: 'Helo,\n\nSaya cuba log masuk, tetapi kod pengesahan tidak sampai. Sila bantu saya.',
    title: 'Kami menghantar kod melalui {{channel}}',
    code: 'Kod pengesahan',
    codeHint: 'Masukkan {{length}} digit kod pengesahan',
    verify: 'Sahkan',
    resendCountdown: 'Kod baharu dalam {{time}}',
    resendCode: 'Dapatkan kod baharu',
    resendVia: 'Perlukan kod baharu?',
    smsChannel: 'SMS',
    whatsappChannel: 'WhatsApp',
    voiceChannel: 'panggilan telefon',
    contactSupport: 'Hubungi sokongan',
    termsAgreement: 'Dengan meneruskan, anda bersetuju dengan',
    and: 'dan',
    errors: {
      invalidCodeFormat: 'Masukkan kelima-lima digit kod.',
      cardProcessingError: 'Nombor anda telah disahkan, tetapi kad anda tidak dapat dibuka. Sila cuba lagi.',
    },
  },
  start: {
    subtitle: 'Mulakan dengan nombor telefon bimbit anda',
    mobile: 'Nombor telefon bimbit',
    unsure: 'Nombor ini nampak tidak betul. Semak semula, atau teruskan sahaja.',
    passkey: 'Log masuk dengan kunci laluan',
  },
  valueProp: {
    headline: 'Satu dompet untuk semua kad',
    subheadline: 'Kumpul, terokai dan beli-belah dengan jenama kegemaran',
    cta: 'Sediakan dompet saya',
    ctaHint: 'Teruskan ke profil anda',
  },
  values: {
    card: 'Kad',
    discover: 'Terokai',
    shopping: 'Beli-belah',
  },
  profile: {
    privacy: 'Hanya jenama yang kadnya anda daftarkan dapat melihat maklumat ini.',
    submit: 'Buka dompet saya',
    title: 'Selamat berkenalan',
    description: 'Perkenalkan diri anda. Jenama menyapa anda dengan nama, dan borangnya diisi sendiri.',
  },
};
