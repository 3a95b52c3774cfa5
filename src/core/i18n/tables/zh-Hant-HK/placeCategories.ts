import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '地點', plural: '地點' },
  store: { singular: '分店', plural: '分店' },
  restaurant: { singular: '餐廳', plural: '餐廳' },
  cafe: { singular: '咖啡店', plural: '咖啡店' },
  hotel: { singular: '酒店', plural: '酒店' },
  cinema: { singular: '戲院', plural: '戲院' },
};
