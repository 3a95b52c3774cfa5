import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '編輯姓名',
};
