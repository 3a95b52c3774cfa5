import type { Texts } from '../en/table';

export const status: Texts<'status'> = {
  active: '可使用',
  scheduled: '尚未開始',
  transferring: '正在送出',
  transferred: '已送出',
  redeemed: '已使用',
  fullyRedeemed: '已用完',
  cancelled: '已取消',
  expired: '已結束',
};
