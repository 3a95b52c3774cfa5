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
  cannotCheckIn: '无法签到',
  checkingIn: '正在签到',
  invalidCode: '此二维码适用于其他票券。',
  unrecognizedCode: '这不是签到二维码。',
  venueCodeRequired: '请使用场馆入口处的二维码。',
  locationRequired: '需要您的位置信息',
  locationUnavailable: '无法确定您的位置。请检查设置后重试。',
  unreadableCode: '此处无法读取该二维码。',
  tryDifferentCode: '请使用桌上或设备上的二维码。',
  checkInFailed: '签到未成功，请重试。',
  scanTable: '请扫描桌上或设备上的二维码',
  touchTable: '请将手机顶部靠近标签。没有标签？请取消，然后扫描二维码。',
};
