import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: '사진',
  edit: '사진 조정',
  take: '사진 찍기',
  chooseFromGallery: '사진 선택',
  remove: '사진 삭제',
  unreadable: '이 사진을 열 수 없어요. 다른 사진을 선택해 주세요.',
};
