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
  inYourName: {
    code: '이 코드가 내 이름으로 진행하도록 허용할까요?',
    link: '이 링크가 내 이름으로 진행하도록 허용할까요?',
    page: '이 페이지가 내 이름으로 진행하도록 허용할까요?',
    read: '{{name}}에 있는 내 정보를 읽으려고 해요. 출처를 믿을 수 있을 때만 허용해 주세요.',
    change: '{{name}}에서 무언가를 변경하려고 해요. 출처를 믿을 수 있을 때만 허용해 주세요.',
    trust: '출처를 믿을 수 있을 때만 허용해 주세요.',
    prompt: '본인 확인',
  },
  notByCodes: {
    title: '코드나 링크로는 할 수 없습니다',
    message: '직접 요청하신 경우에만 Orvik이 이 작업을 합니다.',
  },
  toBeScanned: {
    title: '이 코드를 Orvik으로 스캔하세요',
    message: '코드 앞에 계실 때만 사용할 수 있습니다.',
  },
  notYet: {
    title: '아직 사용할 수 없어요',
    message: 'Orvik에서 아직 지원하지 않는 기능이에요. 업데이트로 곧 찾아올게요.',
  },
  notFromOutside: {
    title: '열 수 없어요',
    message: '코드, 링크, 브랜드 페이지에서는 Orvik의 이 화면을 열 수 없어요.',
  },
  failures: {
    input: '입력한 내용을 확인하고 다시 시도해 주세요',
    context: '필요한 정보를 불러오지 못했어요. 다시 시도해 주세요.',
    rule: '지금은 할 수 없는 작업이에요',
    permission: '이 작업을 할 수 있는 권한이 없어요',
    network: '네트워크에 연결하지 못했어요. 연결을 확인하고 다시 시도해 주세요.',
    system: '시스템에 문제가 생겼어요. 나중에 다시 시도해 주세요.',
  },
};
