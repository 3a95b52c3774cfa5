export const placeCategories = {
  place: { singular: 'Place', plural: 'Places' },
  store: { singular: 'Store', plural: 'Stores' },
  restaurant: { singular: 'Restaurant', plural: 'Restaurants' },
  cafe: { singular: 'Café', plural: 'Cafés' },
  hotel: { singular: 'Hotel', plural: 'Hotels' },
  cinema: { singular: 'Cinema', plural: 'Cinemas' },
};
