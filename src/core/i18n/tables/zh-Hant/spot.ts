import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '打卡',
  checkOut: '離開',
  checkOutPrompt: '要離開{{spotName}}嗎？',
  thisPlace: '此地點',
  checkedInAt: '打卡時間：{{date}}',
  checkInFailedTitle: '打卡失敗',
  checkOutFailedTitle: '離開失敗',
  nfcCheckInRetry: '請再試一次。',
};
