import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: 'kedai' },
  store: { singular: 'kedai' },
  restaurant: { singular: 'restoran' },
  cafe: { singular: 'kafe' },
  hotel: { singular: 'hotel' },
  cinema: { singular: 'pawagam' },
};
