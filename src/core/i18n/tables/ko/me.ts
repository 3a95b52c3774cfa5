import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '이름 편집',
};
