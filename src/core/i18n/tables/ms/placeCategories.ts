import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: 'Tempat', plural: 'Tempat' },
  store: { singular: 'Kedai', plural: 'Kedai' },
  restaurant: { singular: 'Restoran', plural: 'Restoran' },
  cafe: { singular: 'Kafe', plural: 'Kafe' },
  hotel: { singular: 'Hotel', plural: 'Hotel' },
  cinema: { singular: 'Pawagam', plural: 'Pawagam' },
};
