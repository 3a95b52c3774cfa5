import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '먼저 체크인해 주세요',
    message: 'QR 코드를 스캔해 먼저 체크인해 주세요.',
  },
  cardFound: {
    title: '카드를 찾았어요',
    message: '카드를 지갑에 다시 넣었어요.',
  },
  cardHeld: {
    title: '이미 추가한 카드예요',
    message: '지갑에 이미 있는 카드예요.',
  },
  cardRefused: '카드를 추가할 수 없어요',
  notYet: {
    title: '아직 사용할 수 없어요',
    message: 'Orvik에서 아직 지원하지 않는 기능이에요. 업데이트로 곧 찾아올게요.',
  },
};
