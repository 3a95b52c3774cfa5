import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '來自{{avatarName}}',
    sharedOffer: '{{name}}與你分享了一項優惠',
    sharedCard: '{{name}}與你分享了一張卡',
    sharedStamps: '{{name}} 與你分享了印花',
  },
  dialogs: {
    specialOffer_other: '給你的 {{count}} 項新優惠',
    specialOffer_one: '給你的新優惠',
    earnedStamps_other: '你獲得了 {{count}} 個新印花',
    earnedStamps_one: '你獲得了一個新印花',
    joinAndGet: '加入即可獲得',
  },
};
