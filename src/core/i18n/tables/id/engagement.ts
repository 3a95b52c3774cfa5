import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: 'di {{avatarName}}',
    sharedOffer: '{{name}} membagikan penawaran untuk Anda',
    sharedTicket: 'Ada tiket dari {{name}} untuk Anda',
    sharedCard: '{{name}} membagikan kartu untuk Anda',
    sharedStamps: '{{name}} berbagi stempel dengan Anda',
    shared: '{{name}} membagikan sesuatu untuk Anda',
  },
  dialogs: {
    specialOffer_other: '{{count}} penawaran baru untuk Anda',
    specialOffer_one: 'Penawaran baru untuk Anda',
    earnedStamps_other: 'Anda mendapat {{count}} stempel baru',
    earnedStamps_one: 'Anda mendapat stempel baru',
    joinAndGet: 'Bergabung dan dapatkan',
    newCard: 'Kartu baru untuk Anda',
    addToMyCards: 'Tambahkan ke kartu saya',
    notNow: 'Nanti saja',
    notification: 'Kabar untuk Anda',
  },
  rating: {
    title: 'Beri nilai aplikasi kami',
    message: 'Bagaimana pengalaman Anda?',
    improveTitle: 'Bantu kami menjadi lebih baik',
    improveMessage: 'Masukan Anda sangat berarti',
    placeholder: 'Apa yang dapat kami tingkatkan?',
    stars_other: '{{count}} bintang',
    stars_one: '{{count}} bintang',
  },
};
