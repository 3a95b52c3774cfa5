import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '地點', plural: '地點' },
  store: { singular: '門市', plural: '門市' },
  restaurant: { singular: '餐廳', plural: '餐廳' },
  cafe: { singular: '咖啡館', plural: '咖啡館' },
  hotel: { singular: '飯店', plural: '飯店' },
  cinema: { singular: '電影院', plural: '電影院' },
};
