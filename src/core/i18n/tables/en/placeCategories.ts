export const placeCategories = {
  place: { singular: 'Place', plural: 'Places' },
  store: { singular: 'Store', plural: 'Stores' },
  restaurant: { singular: 'restaurant' },
  cafe: { singular: 'café' },
  hotel: { singular: 'hotel' },
  cinema: { singular: 'cinema' },
};
