import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: 'di {{avatarName}}',
    sharedOffer: '{{name}} berkongsi tawaran dengan anda',
    sharedCard: '{{name}} berkongsi kad dengan anda',
    sharedStamps: '{{name}} berkongsi cop dengan anda',
  },
  dialogs: {
    specialOffer_other: '{{count}} tawaran baharu untuk anda',
    specialOffer_one: 'Tawaran baharu untuk anda',
    earnedStamps_other: 'Anda mendapat {{count}} cop baharu',
    earnedStamps_one: 'Anda mendapat cop baharu',
    joinAndGet: 'Sertai dan dapatkan',
  },
};
