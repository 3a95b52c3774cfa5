import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: 'di {{avatarName}}',
    sharedOffer: '{{name}} membagikan penawaran untuk Anda',
    sharedCard: '{{name}} membagikan kartu untukmu',
  },
  dialogs: {
    specialOffer_other: '{{count}} penawaran baru untuk Anda',
    specialOffer_one: 'Penawaran baru untuk Anda',
    joinAndGet: 'Bergabung dan dapatkan',
  },
};
