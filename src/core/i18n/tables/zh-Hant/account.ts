import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '帳號',
  delete: '刪除帳號',
  logout: '登出',
  support: '客服支援',
  deleteRequestBody: '您好：\n\n請刪除我的帳號。我還有以下會員資格：\n\n{{memberships}}\n\n謝謝。',
};
