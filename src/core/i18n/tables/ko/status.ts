import type { Texts } from '../en/table';

export const status: Texts<'status'> = {
  active: '사용 가능',
  scheduled: '시작 전',
  transferring: '선물 중',
  transferred: '선물함',
  redeemed: '사용함',
  fullyRedeemed: '모두 사용함',
  cancelled: '취소됨',
  expired: '종료됨',
};
