import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '계정',
  delete: '계정 삭제',
  logout: '로그아웃',
};
