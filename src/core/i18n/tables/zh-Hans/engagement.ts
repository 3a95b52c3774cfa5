import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '来自{{avatarName}}',
    sharedOffer: '{{name}}与您分享了一项优惠',
    sharedTicket: '{{name}}送您的票正等您领取',
    sharedCard: '{{name}}与您分享了一张卡',
    sharedStamps: '{{name}}与您分享了印章',
    shared: '{{name}}与您分享了内容',
  },
  dialogs: {
    specialOffer_other: '为您准备了 {{count}} 项新优惠',
    specialOffer_one: '为您准备的新优惠',
    earnedStamps_other: '您获得了 {{count}} 个新印章',
    earnedStamps_one: '您获得了一个新印章',
    joinAndGet: '加入即可获得',
    newCard: '为您准备的新卡',
    addToMyCards: '加入我的卡包',
    notNow: '暂时不用',
    notification: '您有新消息',
  },
  rating: {
    title: '为应用评分',
    message: '您觉得使用体验如何？',
    improveTitle: '帮助我们改进',
    improveMessage: '感谢您的反馈',
    placeholder: '请告诉我们哪里可以改进……',
    stars_other: '{{count}} 星',
    stars_one: '{{count}} 星',
  },
};
