export const card = {
  view: 'View card',
  wallet: 'Wallet',
  empty: {
    noCards: {
      title: 'No cards yet',
      message: 'Your cards appear here as soon as you have one.',
    },
  },
  add: 'Add card',
  custom: 'Custom card',
  one: 'Card',
  new: 'New Card',
  categories: {
    other: 'Other',
  },
  name: 'Card name',
  number: 'Card number',
  refusals: {
    limitReached: 'You have reached the limit for this card.',
    excluded: "You can't have this card together with one that you already have.",
    nothingToRenew: 'None of your cards can be renewed now.',
    nothingToUpgrade: 'None of your cards can be upgraded to this one.',
  },
  ended: {
    gone: 'Card unavailable',
    recalled: 'Card cancelled',
    inconsistent: 'Something went wrong',
  },
  sentBy: 'You have a card from {{brand}}',
};
