import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}}與你分享了一張卡' },
  dialogs: { joinAndGet: '加入即可獲得' },
};
