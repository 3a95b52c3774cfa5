import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '업데이트가 필요해요',
  required: {
    message: '계속하려면 Orvik을 {{minVersion}} 이상 버전으로 업데이트해 주세요.',
    updateApp: '업데이트',
    generic: '이 카드를 사용하려면 Orvik을 업데이트해 주세요.',
  },
};
