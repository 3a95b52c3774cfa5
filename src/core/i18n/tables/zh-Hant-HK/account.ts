import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '戶口',
  delete: '刪除戶口',
  logout: '登出',
};
