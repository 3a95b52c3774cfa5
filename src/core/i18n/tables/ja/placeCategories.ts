import type { Texts } from '../en/table';

export const placeCategories: Texts<'placeCategories'> = {
  place: { singular: '場所', plural: '場所' },
  store: { singular: '店舗', plural: '店舗' },
  restaurant: { singular: 'レストラン', plural: 'レストラン' },
  cafe: { singular: 'カフェ', plural: 'カフェ' },
  hotel: { singular: 'ホテル', plural: 'ホテル' },
  cinema: { singular: '映画館', plural: '映画館' },
};
