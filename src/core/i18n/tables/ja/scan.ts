import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'カメラをコードに向けてください',
  failed: 'このコードを開けませんでした。もう一度お試しください。',
  notForPaying: 'このコードでは支払えません。',
};
