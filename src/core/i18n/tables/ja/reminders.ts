import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'カレンダーに追加しました',
    minutes: '{{time}}分前にお知らせします。',
  },
  today: '本日',
  inDays_one: '{{count}}日後',
  inDays_other: '{{count}}日後',
  card: {
    expiry: 'カードの有効期限は{{when}}です',
    registration_one: '{{count}}日前に受け取ったカードの登録がまだ済んでいません',
    registration_other: '{{count}}日前に受け取ったカードの登録がまだ済んでいません',
  },
  offer: {
    expiry_one: '{{count}}件の特典の期限は{{when}}です',
    expiry_other: '{{count}}件の特典の期限は{{when}}です',
    start_one: '{{count}}件の特典が本日から使えます',
    start_other: '{{count}}件の特典が本日から使えます',
  },
  ticket: { start: '{{title}}は{{time}}に始まります', checkin: '{{title}}の受付は{{time}}に始まります' },
  messageUnread: '未読のメッセージがあります',
  untitled: 'お知らせ',
  bag: {
    checkout_one: 'バッグに商品が{{count}}点入っています',
    checkout_other: 'バッグに商品が{{count}}点入っています',
  },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: 'お知らせ', description: '通常の通知です' },
    critical: { name: '重要', description: '画面の上に表示される重要な通知です' },
    silent: { name: 'サイレント', description: '音の鳴らないバックグラウンドの通知です' },
  },
};
