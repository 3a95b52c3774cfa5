import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '場所', plural: '場所' },
  store: { singular: '店舗', plural: '店舗' },
  restaurant: { singular: 'レストラン' },
  cafe: { singular: 'カフェ' },
  hotel: { singular: 'ホテル' },
  cinema: { singular: '映画館' },
};
