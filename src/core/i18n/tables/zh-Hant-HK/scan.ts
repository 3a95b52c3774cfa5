import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '將相機對準二維碼',
  failed: '無法開啟此二維碼，請再試一次。',
  notForPaying: '此二維碼不能用於付款。',
};
