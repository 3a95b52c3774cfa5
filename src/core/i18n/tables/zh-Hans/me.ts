import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '编辑姓名',
};
