import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '来自{{avatarName}}',
    sharedOffer: '{{name}}与您分享了一项优惠',
    sharedCard: '{{name}}与您分享了一张卡',
    sharedStamps: '{{name}}与您分享了印章',
  },
  dialogs: {
    specialOffer_other: '为您准备了 {{count}} 项新优惠',
    specialOffer_one: '为您准备的新优惠',
    earnedStamps_other: '您获得了 {{count}} 个新印章',
    earnedStamps_one: '您获得了一个新印章',
    joinAndGet: '加入即可获得',
  },
};
