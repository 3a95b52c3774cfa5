import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}}与你分享了一张卡' },
  dialogs: { joinAndGet: '加入即可获得' },
};
