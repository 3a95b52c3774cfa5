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
  otherCard: 'このタグやコードは別のカード用です。',
  cannotCheckIn: 'チェックインできません',
  checkingIn: 'チェックイン中',
  invalidCode: 'このコードは別のチケット用です。',
  unrecognizedCode: 'チェックイン用のコードではありません。',
  venueCodeRequired: '会場入口のコードをお使いください。',
  locationRequired: '位置情報が必要です',
  locationUnavailable: '現在地を確認できませんでした。設定を確認して、もう一度お試しください。',
  unreadableCode: 'このコードはここでは読み取れません。',
  tryDifferentCode: 'テーブルか席のコードをお使いください。',
  checkInFailed: 'チェックインできませんでした。もう一度お試しください。',
  scanTable: 'テーブルか席のQRコードをスキャンしてください',
  touchTable:
    'スマートフォンの上部をタグに近づけてください。タグがない場合は、キャンセルするとコードをスキャンできます。',
};
