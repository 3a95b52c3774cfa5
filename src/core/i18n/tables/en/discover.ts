export const discover = { title: 'Discover', empty: 'Nothing here yet', cardsAvailable: '{{total}} cards available' };
