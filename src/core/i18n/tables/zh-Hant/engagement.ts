import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '來自{{avatarName}}',
    sharedOffer: '{{name}}與你分享了一項優惠',
    sharedTicket: '{{name}}送你的票券正等你領取',
    sharedCard: '{{name}}與你分享了一張卡',
    sharedStamps: '{{name}}與你分享了印章',
    shared: '{{name}}與你分享了內容',
  },
  dialogs: {
    specialOffer_other: '為你準備了 {{count}} 項新優惠',
    specialOffer_one: '為你準備的新優惠',
    earnedStamps_other: '你獲得了 {{count}} 個新印章',
    earnedStamps_one: '你獲得了一個新印章',
    joinAndGet: '加入即可獲得',
    newCard: '為你準備的新卡片',
    addToMyCards: '加入我的卡包',
    notNow: '暫時不用',
    notification: '你有新消息',
  },
  rating: {
    title: '為 App 評分',
    message: '你覺得使用體驗如何？',
    improveTitle: '協助我們改進',
    improveMessage: '感謝你的意見',
    placeholder: '告訴我們哪裡可以改進……',
    stars_other: '{{count}} 顆星',
    stars_one: '{{count}} 顆星',
  },
};
