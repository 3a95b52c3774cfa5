import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '帳號',
  delete: '刪除帳號',
  logout: '登出',
};
