import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '{{avatarName}}にて',
    sharedOffer: '{{name}}さんから特典が届きました',
    sharedCard: '{{name}}さんからカードが届きました',
  },
  dialogs: {
    specialOffer_other: '新しい特典が {{count}} 件届きました',
    specialOffer_one: '新しい特典が届きました',
    joinAndGet: '入会すると',
  },
};
