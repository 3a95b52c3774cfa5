import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: 'チェックイン',
  checkOut: 'チェックアウト',
  checkOutPrompt: '{{spotName}}からチェックアウトしますか？',
  thisPlace: 'この場所',
  checkedInAt: 'チェックイン：{{date}}',
  checkInFailedTitle: 'チェックインできませんでした',
  checkOutFailedTitle: 'チェックアウトできませんでした',
  nfcCheckInRetry: 'もう一度お試しください。',
};
