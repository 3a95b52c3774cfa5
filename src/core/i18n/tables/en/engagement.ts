export const engagement = {
  zarbo: {
    atBrand: 'at {{avatarName}}',
    sharedOffer: '{{name}} shared an offer with you',
    sharedCard: '{{name}} shared a card with you',
    sharedStamps: '{{name}} shared stamps with you',
    shared: '{{name}} shared something with you',
  },
  dialogs: {
    specialOffer_other: '{{count}} new offers for you',
    specialOffer_one: 'A new offer for you',
    earnedStamps_other: 'You got {{count}} new stamps',
    earnedStamps_one: 'You got a new stamp',
    joinAndGet: 'Join and get',
    newCard: 'A new card for you',
    addToMyCards: 'Add to my cards',
    notNow: 'Not now',
    notification: 'News for you',
  },
  rating: {
    title: 'Rate our app',
    message: 'How would you rate your experience?',
    improveTitle: 'Help us improve',
    improveMessage: 'We appreciate your feedback',
    placeholder: 'Tell us what we can improve...',
    stars_other: '{{count}} stars',
    stars_one: '{{count}} star',
  },
};
