import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '编辑姓名',
  imageLabel: '头像',
  editAvatar: '更换头像',
};
