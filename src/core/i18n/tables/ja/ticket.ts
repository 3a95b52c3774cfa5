import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: 'チケット',
  },
  list: {
    upcoming: '今後の予定',
    past: '過去',
  },
  time: {
    checkedIn: 'チェックイン済み',
    now: '開催中',
    transferred: '譲渡済み',
  },
  checkIn: {
    scanHint: '入口のコードをスキャンしてください',
    tagHint:
      'スマートフォンの上部を入口のタグに近づけてください。印刷されたコードしかない場合は、ウォレットからスキャンしてください。',
    failed: 'チェックインできませんでした。もう一度お試しください。',
  },
  calendarFailed: 'チケットをカレンダーに追加できませんでした。',
  a11y: {
    calendar: 'カレンダーに追加',
    share: 'チケットを誰かに譲る',
    expand: '{{total}}枚のチケットをすべて表示',
    collapse: 'チケットをまとめる',
    directions: '{{address}}への道順',
  },
  front: {
    date: '日付',
    time: '時刻',
    venue: '会場',
    admits: '残り入場数',
    venueTime: '{{time}}（{{place}}時間）',
  },
  fields: {
    admit: '人数',
    hall: 'スクリーン',
    row: '列',
    seat: '座席',
    gate: 'ゲート',
    section: 'ブロック',
    table: 'テーブル',
    level: '階',
    holder: 'お名前',
  },
};
