import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: 'Tempat', plural: 'Tempat' },
  store: { singular: 'Toko', plural: 'Toko' },
  restaurant: { singular: 'restoran' },
  cafe: { singular: 'kafe' },
  hotel: { singular: 'hotel' },
  cinema: { singular: 'bioskop' },
};
