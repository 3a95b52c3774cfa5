import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: '층',
  suggestions: '추천 주소 {{count}}개',
  searchFailed: '지금은 추천 주소를 불러올 수 없어요. 주소를 계속 입력해 주세요.',
  detailsFailed: '주소 세부 정보를 불러올 수 없어요. 다른 추천 주소를 선택하거나 직접 입력해 주세요.',
};
