import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: '캘린더에 추가했어요',
    minutes: '{{time}}분 전에 알려 드려요.',
  },
  today: '오늘',
  inDays_one: '{{count}}일 후',
  inDays_other: '{{count}}일 후',
  card: {
    expiry: '카드가 {{when}} 만료돼요',
    registration_one: '{{count}}일 전에 받은 카드를 아직 등록하지 않았어요',
    registration_other: '{{count}}일 전에 받은 카드를 아직 등록하지 않았어요',
  },
  offer: {
    expiry_one: '혜택 {{count}}개가 {{when}} 만료돼요',
    expiry_other: '혜택 {{count}}개가 {{when}} 만료돼요',
    start_one: '혜택 {{count}}개가 오늘 시작돼요',
    start_other: '혜택 {{count}}개가 오늘 시작돼요',
  },
  ticket: { start: '{{title}}, {{time}}에 시작해요', checkin: '{{title}} 입장은 {{time}}부터예요' },
  messageUnread: '읽지 않은 메시지가 있어요',
  untitled: '알림',
  bag: { checkout_one: '장바구니에 상품 {{count}}개가 있어요', checkout_other: '장바구니에 상품 {{count}}개가 있어요' },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: '알림', description: '일반 알림이에요' },
    critical: { name: '중요', description: '화면 위에 배너로 표시되는 중요한 알림이에요' },
    silent: { name: '무음', description: '소리 없이 받는 백그라운드 알림이에요' },
  },
};
