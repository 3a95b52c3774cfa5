import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '账户',
  delete: '删除账户',
  logout: '退出登录',
  support: '客服支持',
  deleteRequestBody: '您好：\n\n请删除我的账户。我还有以下会员资格：\n\n{{memberships}}\n\n谢谢。',
};
