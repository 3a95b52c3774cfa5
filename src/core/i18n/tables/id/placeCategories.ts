import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: 'toko' },
  store: { singular: 'toko' },
  restaurant: { singular: 'restoran' },
  cafe: { singular: 'kafe' },
  hotel: { singular: 'hotel' },
  cinema: { singular: 'bioskop' },
};
