import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '{{avatarName}}にて',
    sharedOffer: '{{name}}さんから特典が届きました',
    sharedCard: '{{name}}さんからカードが届きました',
    sharedStamps: '{{name}}さんがスタンプを共有しました',
  },
  dialogs: {
    specialOffer_other: '新しい特典が {{count}} 件届きました',
    specialOffer_one: '新しい特典が届きました',
    earnedStamps_other: '新しいスタンプを {{count}} 個獲得しました',
    earnedStamps_one: '新しいスタンプを獲得しました',
    joinAndGet: '入会すると',
  },
};
