import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '{{avatarName}}にて',
    sharedOffer: '{{name}}さんから特典が届きました',
    sharedTicket: '{{name}}さんからのチケットが届いています',
    sharedCard: '{{name}}さんからカードが届きました',
    sharedStamps: '{{name}}さんがスタンプを共有しました',
    shared: '{{name}}さんから共有が届きました',
  },
  dialogs: {
    specialOffer_other: '新しい特典が{{count}}件届きました',
    specialOffer_one: '新しい特典が届きました',
    earnedStamps_other: '新しいスタンプを{{count}}個獲得しました',
    earnedStamps_one: '新しいスタンプを獲得しました',
    joinAndGet: '入会すると',
    newCard: '新しいカードが届きました',
    addToMyCards: 'ウォレットに追加',
    notNow: '今はしない',
    notification: 'お知らせがあります',
  },
  rating: {
    title: 'アプリを評価してください',
    message: '使い心地はいかがですか？',
    improveTitle: '改善にご協力ください',
    improveMessage: 'ご意見をお待ちしています',
    placeholder: '改善してほしい点をお聞かせください',
    stars_other: '星 {{count}}つ',
    stars_one: '星 {{count}}つ',
  },
};
