export const engagement = {
  zarbo: {
    atBrand: 'at {{avatarName}}',
    sharedOffer: '{{name}} shared an offer with you',
    sharedCard: '{{name}} shared a card with you',
    sharedStamps: '{{name}} shared stamps with you',
  },
  dialogs: {
    specialOffer_other: '{{count}} new offers for you',
    specialOffer_one: 'A new offer for you',
    earnedStamps_other: 'You got {{count}} new stamps',
    earnedStamps_one: 'You got a new stamp',
    joinAndGet: 'Join and get',
  },
};
