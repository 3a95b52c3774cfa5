import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: '門票',
  },
  list: {
    upcoming: '即將開始',
    past: '過往',
  },
  time: {
    checkedIn: '已簽到',
    now: '進行中',
    transferred: '已送出',
  },
  checkIn: {
    scanHint: '掃描入口處的二維碼',
    tagHint: '請將手機頂部靠近入口處的標籤。只有印刷的二維碼？請從你的卡包掃描。',
    failed: '簽到未成功，請再試一次。',
  },
  calendarFailed: '無法將門票加入你的日曆。',
  a11y: {
    calendar: '加入日曆',
    share: '將門票送給別人',
    expand: '顯示全部 {{total}} 張門票',
    collapse: '收合門票',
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
    hall: '影院',
    row: '行',
    seat: '座位',
    gate: '閘口',
    section: '區域',
    table: '枱號',
    level: '樓層',
    holder: '持票人',
  },
};
