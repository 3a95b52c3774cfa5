import type { Texts } from '../en/table';

export const status: Texts<'status'> = {
  active: '利用できます',
  scheduled: '開始前',
  transferring: '譲渡中',
  transferred: '譲渡済み',
  redeemed: '利用済み',
  fullyRedeemed: 'すべて利用済み',
  cancelled: 'キャンセル済み',
  expired: '終了',
};
