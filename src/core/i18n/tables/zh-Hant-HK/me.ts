import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '編輯姓名',
  imageLabel: '個人頭像',
  editAvatar: '更換個人頭像',
};
