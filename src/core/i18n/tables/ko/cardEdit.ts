import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '카드 번호 복사',
  copyBarcode: '바코드 복사',
  cardNumberInvalid: '이 브랜드의 카드 번호가 아닌 것 같아요',
  barcode: '바코드',
  imageSelector: { yourPhoto: '내 사진', page: '이미지 {{total}}개 중 {{number}}번째' },
  discardDialog: {
    titleManaged: '나중에 마칠까요?',
    messageManaged: '여기에 입력한 내용은 저장되지 않아요.',
    buttonKeepEditing: '계속 입력',
    buttonLater: '나중에',
    titleUnmanaged: '변경 사항을 버릴까요?',
    messageUnmanaged: '여기에 입력한 내용은 저장되지 않아요.',
    buttonDiscard: '버리기',
  },
  form: {
    welcomeGift: '가입 선물',
    welcomeGiftMessage: '오늘 가입하면 %offer%',
    usingOrvikProfile: 'Orvik 프로필로 채웠어요',
  },
  fallbackTitle: '카드 편집',
  addPhoto: '내 사진 사용',
  buttonSaveAnyway: '그래도 저장',
  errors: {
    cardIdRequired: '선택한 카드가 없어요.',
    cardNotFound: '이 카드는 더 이상 지갑에 없어요.',
    masterNotFound: '지금은 이 카드의 브랜드를 찾을 수 없어요.',
    noFormDefinition: '이 카드에는 입력할 항목이 없어요.',
  },
  deleteDialog: {
    message: '카드와 입력한 모든 내용이 지갑에서 삭제돼요.',
    messageWithBalance: '이 카드에 {{amount}}의 잔액이 남아 있어요. 카드와 함께 지갑에서 삭제돼요.',
    confirm: '삭제',
  },
  duplicateDialog: {
    title: '이미 있는 카드예요',
    message: '‘{{cardName}}’ 카드와 {{identifier}} 정보가 같아요. 그 카드를 업데이트할까요?',
    identifierBarcode: '바코드',
    identifierNumber: '번호',
    buttonMerge: '그 카드 업데이트',
    buttonAddAnyway: '그래도 추가',
  },
  barcodeMissingWarning: {
    title: '바코드를 추가할까요?',
    message: '계산대에서는 번호가 아니라 바코드를 읽어요. 카드의 바코드를 스캔해 두세요.',
    buttonScan: '스캔',
  },
  noCardNumber: { title: '번호 없이 저장할까요?', message: '번호나 바코드가 없으면 계산대에서 보여 줄 것이 없어요.' },
  updateNotice: {
    message_one: '카드 {{count}}장에도 반영했어요',
    message_other: '카드 {{count}}장에도 반영했어요',
    partialMessage: '카드 {{total}}장 중 {{success}}장에 반영했어요',
  },
};
