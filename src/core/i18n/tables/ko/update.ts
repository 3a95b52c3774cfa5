import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '업데이트가 필요해요',
  forceMessage: '계속하려면 Orvik을 {{version}} 버전으로 업데이트해 주세요.',
  updateNow: '지금 업데이트',
  recommended: {
    title: '새 버전이 나왔어요',
    message: 'Orvik {{version}} 버전을 사용할 수 있어요.',
    benefit: '더 빠르고 안전해졌고, 최신 수정이 담겼어요',
  },
  required: {
    message: '계속하려면 Orvik을 {{minVersion}} 이상 버전으로 업데이트해 주세요.',
    updateApp: '업데이트',
    generic: '이 카드를 사용하려면 Orvik을 업데이트해 주세요.',
  },
};
