import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '報到',
  checkOut: '離開',
  checkOutPrompt: '要離開{{spotName}}嗎？',
  thisPlace: '此地點',
  checkedInAt: '報到時間：{{date}}',
  checkInFailedTitle: '報到失敗',
  checkOutFailedTitle: '離開未成功',
  nfcCheckInRetry: '請再試一次。',
  cannotCheckIn: '無法報到',
  checkingIn: '正在報到',
  invalidCode: '此條碼適用於其他票券。',
  unrecognizedCode: '這不是報到條碼。',
  venueCodeRequired: '請使用場館入口處的條碼。',
  locationRequired: '需要你的位置資訊',
  locationUnavailable: '無法確定你的位置。請檢查設定後再試。',
  unreadableCode: '這裡無法讀取這個條碼。',
  tryDifferentCode: '請使用桌上或機台上的條碼。',
  checkInFailed: '報到未成功，請再試一次。',
  scanTable: '請掃描桌上或機台上的 QR Code',
  touchTable: '請將手機頂部靠近標籤。沒有標籤？請取消，然後掃描 QR Code。',
};
