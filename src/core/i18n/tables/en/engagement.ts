export const engagement = {
  zarbo: {
    atBrand: 'at {{avatarName}}',
    sharedOffer: '{{name}} shared an offer with you',
    sharedCard: '{{name}} shared a card with you',
  },
  dialogs: {
    specialOffer_other: '{{count}} new offers for you',
    specialOffer_one: 'A new offer for you',
    joinAndGet: 'Join and get',
  },
};
