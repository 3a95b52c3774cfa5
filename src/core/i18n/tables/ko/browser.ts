import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: '페이지를 열 수 없어요',
  shareTitle: '이 페이지 공유',
  shareMessage: '이것 좀 보세요: {{url}}',
  share: '공유',
  openOutside: '브라우저에서 열기',
  hideToolbar: '도구 막대 숨기기',
  holdToClose: '길게 눌러 닫기',
  startPage: '시작 페이지',
  bagWithCount: '장바구니, {{count}}개',
};
