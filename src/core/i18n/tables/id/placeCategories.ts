import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: 'Tempat', plural: 'Tempat' },
  store: { singular: 'Toko', plural: 'Toko' },
  restaurant: { singular: 'Restoran', plural: 'Restoran' },
  cafe: { singular: 'Kafe', plural: 'Kafe' },
  hotel: { singular: 'Hotel', plural: 'Hotel' },
  cinema: { singular: 'Bioskop', plural: 'Bioskop' },
};
