import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '已加入你的日曆',
    minutes: '將在 {{time}} 分鐘前提醒你。',
  },
  today: '今天',
  inDays_one: '{{count}} 日後',
  inDays_other: '{{count}} 日後',
  card: {
    expiry: '你的會員卡將於{{when}}到期',
    registration_one: '你在 {{count}} 日前領取了會員卡，但尚未完成登記',
    registration_other: '你在 {{count}} 日前領取了會員卡，但尚未完成登記',
  },
  offer: {
    expiry_one: '{{count}} 個優惠將於{{when}}到期',
    expiry_other: '{{count}} 個優惠將於{{when}}到期',
    start_one: '{{count}} 個優惠今天開始',
    start_other: '{{count}} 個優惠今天開始',
  },
  ticket: { start: '{{title}}將於 {{time}} 開始', checkin: '{{title}}將於 {{time}} 開放入場' },
  messageUnread: '你有一則未讀訊息',
  untitled: '通知',
  bag: { checkout_one: '你的購物袋內有 {{count}} 件貨品', checkout_other: '你的購物袋內有 {{count}} 件貨品' },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: '通知', description: '一般通知' },
    critical: { name: '重要', description: '以橫幅顯示的重要通知' },
    silent: { name: '靜音', description: '沒有聲音的背景通知' },
  },
};
