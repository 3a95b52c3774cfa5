import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '戶口',
  delete: '刪除戶口',
  logout: '登出',
  support: '客戶支援',
  deleteRequestBody: '你好：\n\n請刪除我的戶口。我仍有以下會籍：\n\n{{memberships}}\n\n謝謝。',
};
