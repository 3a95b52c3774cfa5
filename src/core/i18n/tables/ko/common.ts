import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: '복사했어요',
  copiedValueToClipboard: '{{value}} 복사됨',
  notCopied: '복사하지 못했어요',
  noMatch: '일치하는 항목이 없어요',
  savingsPercent: '{{percent}}% 절약',
  tabs: { Wallet: '지갑', Discover: '둘러보기', Library: '카드 모음', Me: '프로필' },
  searchCards: '카드 검색',
  copied: '복사했어요',
  cannotBeUndone: '되돌릴 수 없어요.',
  tryAgainIn: '{{time}} 후에 다시 시도해 주세요.',
  areYouSure: '계속할까요?',
  slide: '밀어서 확인',
  listSeparator: ', ',
  labelled: '{{label}}: {{text}}',
  progress: { loading: '불러오는 중', success: '완료됐어요', failed: '완료하지 못했어요' },
  opening: '여는 중…',
  opensAfterThis: '여기서 하던 일을 마치면 바로 열려요.',
};
