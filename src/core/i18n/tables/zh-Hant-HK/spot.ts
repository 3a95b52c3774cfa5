import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '簽到',
  checkOut: '簽退',
  checkOutPrompt: '要從{{spotName}}簽退嗎？',
  thisPlace: '此地點',
  checkedInAt: '簽到時間：{{date}}',
  checkInFailedTitle: '簽到失敗',
  checkOutFailedTitle: '簽退失敗',
  nfcCheckInRetry: '請再試一次。',
};
