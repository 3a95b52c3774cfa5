import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '編輯姓名',
  imageLabel: '大頭貼照',
  editAvatar: '更換大頭貼照',
};
