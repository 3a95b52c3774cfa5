import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '來自{{avatarName}}',
    sharedOffer: '{{name}}與你分享了一項優惠',
    sharedTicket: '{{name}}送你的門票正等你領取',
    sharedCard: '{{name}}與你分享了一張卡',
    sharedStamps: '{{name}}與你分享了印花',
    shared: '{{name}}與你分享了內容',
  },
  dialogs: {
    specialOffer_other: '為你準備了 {{count}} 項新優惠',
    specialOffer_one: '為你準備的新優惠',
    earnedStamps_other: '你獲得了 {{count}} 個新印花',
    earnedStamps_one: '你獲得了一個新印花',
    joinAndGet: '加入即可獲得',
    newCard: '為你準備的新卡',
    addToMyCards: '加入我的卡包',
    notNow: '暫時不用',
    notification: '你有新消息',
  },
  rating: {
    title: '為應用程式評分',
    message: '你覺得使用體驗如何？',
    improveTitle: '協助我們改進',
    improveMessage: '多謝你的意見',
    placeholder: '告訴我們哪裏可以改進……',
    stars_other: '{{count}} 粒星',
    stars_one: '{{count}} 粒星',
  },
};
