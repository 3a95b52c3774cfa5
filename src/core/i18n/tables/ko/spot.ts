import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '체크인',
  checkOut: '체크아웃',
  checkOutPrompt: '{{spotName}}에서 체크아웃할까요?',
  thisPlace: '이 장소',
  checkedInAt: '체크인: {{date}}',
  checkInFailedTitle: '체크인하지 못했어요',
  checkOutFailedTitle: '체크아웃하지 못했어요',
  nfcCheckInRetry: '다시 시도해 주세요.',
  cannotCheckIn: '체크인할 수 없어요',
  checkingIn: '체크인 중',
  invalidCode: '이 코드는 다른 티켓용이에요.',
  unrecognizedCode: '체크인 코드가 아니에요.',
  venueCodeRequired: '행사장 입구의 코드를 사용해 주세요.',
  locationRequired: '위치 정보가 필요해요',
  locationUnavailable: '현재 위치를 알 수 없어요. 설정을 확인하고 다시 시도해 주세요.',
  unreadableCode: '이 코드는 여기서 읽을 수 없어요.',
  tryDifferentCode: '테이블이나 자리의 코드를 사용해 주세요.',
  checkInFailed: '체크인하지 못했어요. 다시 시도해 주세요.',
  scanTable: '테이블이나 자리의 QR 코드를 스캔해 주세요',
  touchTable: '휴대폰 위쪽을 태그에 가까이 대 주세요. 태그가 없으면 취소한 뒤 코드를 스캔해 주세요.',
};
