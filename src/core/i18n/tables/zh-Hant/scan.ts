import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '將相機對準條碼',
  failed: '無法開啟此條碼，請再試一次。',
  notForPaying: '此條碼無法用於付款。',
};
