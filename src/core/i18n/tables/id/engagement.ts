import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: 'di {{avatarName}}',
    sharedOffer: '{{name}} membagikan penawaran untuk Anda',
    sharedCard: '{{name}} membagikan kartu untuk Anda',
    sharedStamps: '{{name}} berbagi stempel dengan Anda',
  },
  dialogs: {
    specialOffer_other: '{{count}} penawaran baru untuk Anda',
    specialOffer_one: 'Penawaran baru untuk Anda',
    earnedStamps_other: 'Anda mendapat {{count}} stempel baru',
    earnedStamps_one: 'Anda mendapat stempel baru',
    joinAndGet: 'Bergabung dan dapatkan',
  },
};
