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
  cannotCheckIn: '無法簽到',
  checkingIn: '正在簽到',
  invalidCode: '此二維碼適用於其他門票。',
  unrecognizedCode: '這不是簽到二維碼。',
  venueCodeRequired: '請使用場地入口處的二維碼。',
  locationRequired: '需要你的位置資料',
  locationUnavailable: '無法確定你的位置。請檢查設定後再試。',
  unreadableCode: '這裏未能讀取這個二維碼。',
  tryDifferentCode: '請使用枱上或機上的二維碼。',
  checkInFailed: '未能簽到，請再試一次。',
  scanTable: '請掃描枱上或機上的二維碼',
  touchTable: '請將手機頂部靠近標籤。沒有標籤？請取消，然後掃描二維碼。',
};
