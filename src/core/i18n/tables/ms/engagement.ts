import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: 'di {{avatarName}}',
    sharedOffer: '{{name}} berkongsi tawaran dengan anda',
    sharedTicket: 'Ada tiket daripada {{name}} untuk anda',
    sharedCard: '{{name}} berkongsi kad dengan anda',
    sharedStamps: '{{name}} berkongsi cop dengan anda',
    shared: '{{name}} berkongsi sesuatu dengan anda',
  },
  dialogs: {
    specialOffer_other: '{{count}} tawaran baharu untuk anda',
    specialOffer_one: 'Tawaran baharu untuk anda',
    earnedStamps_other: 'Anda mendapat {{count}} cop baharu',
    earnedStamps_one: 'Anda mendapat cop baharu',
    joinAndGet: 'Sertai dan dapatkan',
    newCard: 'Kad baharu untuk anda',
    addToMyCards: 'Tambah ke kad saya',
    notNow: 'Bukan sekarang',
    notification: 'Berita untuk anda',
  },
  rating: {
    title: 'Nilaikan aplikasi kami',
    message: 'Bagaimanakah pengalaman anda?',
    improveTitle: 'Bantu kami menjadi lebih baik',
    improveMessage: 'Kami menghargai maklum balas anda',
    placeholder: 'Beritahu kami apa yang boleh dibaiki...',
    stars_other: '{{count}} bintang',
    stars_one: '{{count}} bintang',
  },
};
