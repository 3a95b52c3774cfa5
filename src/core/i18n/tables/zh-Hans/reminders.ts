import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '已添加到您的日历',
    minutes: '将在 {{time}} 分钟前提醒您。',
  },
  today: '今天',
  inDays_one: '{{count}} 天后',
  inDays_other: '{{count}} 天后',
  card: {
    expiry: '您的会员卡将于{{when}}到期',
    registration_one: '您在 {{count}} 天前领取了会员卡，但尚未完成注册',
    registration_other: '您在 {{count}} 天前领取了会员卡，但尚未完成注册',
  },
  offer: {
    expiry_one: '{{count}} 个优惠将于{{when}}到期',
    expiry_other: '{{count}} 个优惠将于{{when}}到期',
    start_one: '{{count}} 个优惠今天开始',
    start_other: '{{count}} 个优惠今天开始',
  },
  ticket: { start: '{{title}}将于 {{time}} 开始', checkin: '{{title}}将于 {{time}} 开放入场' },
  messageUnread: '您有一条未读消息',
  untitled: '通知',
  bag: { checkout_one: '您的购物袋中有 {{count}} 件商品', checkout_other: '您的购物袋中有 {{count}} 件商品' },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: '通知', description: '一般通知' },
    critical: { name: '重要', description: '以横幅显示的重要通知' },
    silent: { name: '静音', description: '没有声音的后台通知' },
  },
};
