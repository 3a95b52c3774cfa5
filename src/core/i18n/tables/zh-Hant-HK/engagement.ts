import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}}同你分享咗一張卡' },
  dialogs: { joinAndGet: '加入即可獲得' },
};
