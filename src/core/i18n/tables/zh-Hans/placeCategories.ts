import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '地点', plural: '地点' },
  store: { singular: '门店', plural: '门店' },
  restaurant: { singular: '餐厅', plural: '餐厅' },
  cafe: { singular: '咖啡馆', plural: '咖啡馆' },
  hotel: { singular: '酒店', plural: '酒店' },
  cinema: { singular: '电影院', plural: '电影院' },
};
