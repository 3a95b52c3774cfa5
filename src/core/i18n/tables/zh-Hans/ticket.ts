import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: '票券',
  },
  list: {
    upcoming: '即将开始',
    past: '过往',
  },
  time: {
    checkedIn: '已签到',
    now: '进行中',
    transferred: '已送出',
  },
  checkIn: {
    scanHint: '扫描入口处的二维码',
    tagHint: '请将手机顶部靠近入口处的标签。只有印刷的二维码？请从您的卡包扫描。',
    failed: '签到未成功，请重试。',
  },
  calendarFailed: '无法将此票添加到您的日历。',
  a11y: {
    calendar: '添加到日历',
    share: '将票送给他人',
    expand: '显示全部 {{total}} 张票',
    collapse: '收起票券',
    directions: '前往{{address}}的路线',
  },
  front: {
    date: '日期',
    time: '时间',
    venue: '地点',
    admits: '剩余入场人次',
    venueTime: '{{place}}时间 {{time}}',
  },
  fields: {
    admit: '人数',
    hall: '影厅',
    row: '排',
    seat: '座位',
    gate: '入口',
    section: '区域',
    table: '桌号',
    level: '楼层',
    holder: '持票人',
  },
};
