import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '将相机对准二维码',
  failed: '无法打开此码，请重试。',
  notForPaying: '此码无法用于付款。',
};
