import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '장소', plural: '장소' },
  store: { singular: '매장', plural: '매장' },
  restaurant: { singular: '레스토랑', plural: '레스토랑' },
  cafe: { singular: '카페', plural: '카페' },
  hotel: { singular: '호텔', plural: '호텔' },
  cinema: { singular: '영화관', plural: '영화관' },
};
