import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: '票券',
  },
  list: {
    upcoming: '即將開始',
    past: '過往',
  },
  time: {
    checkedIn: '已報到',
    now: '進行中',
    transferred: '已送出',
  },
  checkIn: {
    scanHint: '掃描入口處的 QR Code',
    tagHint: '請將手機頂部靠近入口處的標籤。只有印刷的 QR Code？請從你的卡包掃描。',
    failed: '報到未成功，請再試一次。',
  },
  calendarFailed: '無法將票券加入你的行事曆。',
  a11y: {
    calendar: '加入行事曆',
    share: '將票券送給別人',
    expand: '顯示全部 {{total}} 張票券',
    collapse: '收合票券',
    directions: '前往{{address}}的路線',
  },
  front: {
    date: '日期',
    time: '時間',
    venue: '地點',
    admits: '剩餘入場人次',
    venueTime: '{{place}}時間 {{time}}',
  },
  fields: {
    admit: '人數',
    hall: '影廳',
    row: '排',
    seat: '座位',
    gate: '入口',
    section: '區域',
    table: '桌號',
    level: '樓層',
    holder: '持票人',
  },
};
