import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'アカウント',
  delete: 'アカウントを削除',
  logout: 'ログアウト',
  support: 'サポート',
  deleteRequestBody:
    'お世話になっております。\n\nアカウントの削除をお願いします。現在、次の会員資格が残っています。\n\n{{memberships}}\n\nよろしくお願いいたします。',
  noPhone: '電話番号なし',
  verified: '確認済み',
  network: '接続',
  online: 'オンライン',
  offline: 'オフライン',
  appSettings: 'アプリの設定',
  logoutConfirm: 'ログアウトしますか？',
  appVersion: 'バージョン {{version}}',
  noData: 'お客様の情報をまだ読み込めていません。',
  confirmDelete: 'アカウントを削除しますか？',
  confirmDeleteMessage: 'カードや特典など、Orvikに保存されている内容がすべて完全に削除されます。',
  leaving: 'アカウントと一緒に削除されるもの',
  requiresVerification: '有効な会員資格が残っています',
  activeMemberships: 'ご連絡ください。会員資格の手続きを済ませてから、アカウントを削除します。',
  requestDelete: '削除を依頼',
  notChecked: '会員資格を確認できなかったため、何も削除していません。',
  openPayment: 'まだ完了していないお支払いがあります。数分後にもう一度お試しください。',
};
