import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '签到',
  checkOut: '签退',
  checkOutPrompt: '要从{{spotName}}签退吗？',
  thisPlace: '此地点',
  checkedInAt: '签到时间：{{date}}',
  checkInFailedTitle: '签到失败',
  checkOutFailedTitle: '签退失败',
  nfcCheckInRetry: '请重试。',
};
