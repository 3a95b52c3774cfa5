import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'アカウント',
  delete: 'アカウントを削除',
  logout: 'ログアウト',
};
