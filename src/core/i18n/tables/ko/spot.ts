import type { Texts } from '../en/table';

export const spot: Texts<'spot'> = {
  checkIn: '체크인',
  checkOut: '체크아웃',
  checkOutPrompt: '{{spotName}}에서 체크아웃할까요?',
  thisPlace: '이 장소',
  checkedInAt: '체크인: {{date}}',
  checkInFailedTitle: '체크인하지 못했습니다',
  checkOutFailedTitle: '체크아웃하지 못했습니다',
  nfcCheckInRetry: '다시 시도해 주세요.',
};
