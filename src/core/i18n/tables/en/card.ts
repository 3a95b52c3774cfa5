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
};
