import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '이름 편집',
  imageLabel: '프로필 사진',
  editAvatar: '프로필 사진 변경',
};
