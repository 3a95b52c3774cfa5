import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '카메라를 코드에 맞춰 주세요',
  failed: '이 코드를 열 수 없습니다. 다시 시도해 주세요.',
  notForPaying: '이 코드로는 결제할 수 없습니다.',
};
