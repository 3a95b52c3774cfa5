import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'アカウント',
  delete: 'アカウントを削除',
  logout: 'ログアウト',
  support: 'サポート',
  deleteRequestBody:
    'お世話になっております。\n\nアカウントの削除をお願いします。現在、次の会員資格が残っています。\n\n{{memberships}}\n\nよろしくお願いいたします。',
};
