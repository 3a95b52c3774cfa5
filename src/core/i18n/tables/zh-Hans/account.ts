import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '账户',
  delete: '删除账户',
  logout: '退出登录',
};
