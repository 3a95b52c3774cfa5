export const placeCategories = {
  place: { singular: 'store' },
  store: { singular: 'store' },
  restaurant: { singular: 'restaurant' },
  cafe: { singular: 'café' },
  hotel: { singular: 'hotel' },
  cinema: { singular: 'cinema' },
};
