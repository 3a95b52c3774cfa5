import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: '階',
  suggestions: '候補{{count}}件',
  searchFailed: '候補を読み込めません。このまま住所を入力できます。',
  detailsFailed: '住所の詳細を読み込めません。別の候補を選ぶか、住所を直接入力してください。',
};
