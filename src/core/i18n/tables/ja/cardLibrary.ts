import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'お世話になっております。\n\n一部の情報が不足しているため、次のカードを追加できません。\n\nカード：{{cardId}}\n日時：{{timestamp}}',
  cta: {
    pricingUnavailable: '価格情報なし',
    joinNow: '入会する',
    renewNow: '更新する',
    upgradeNow: 'アップグレード',
    buyGiftCard: 'ギフトカードを購入',
  },
  notEligibleTitle: 'ご利用いただけません',
  offerFailed: 'このカードで利用できる内容を確認できませんでした。',
  membership: {
    newMember: '新規会員',
    perYearBreakdown: '{{price}}/年',
    upgrades: 'お持ちの{{card}}をアップグレードします。',
    upgradeEnds: 'そのカードは{{date}}まで支払い済みですが、アップグレードすると終了します。',
    tenure: {
      year: '/年',
      years: '/{{count}}年',
      annual: '年額',
      months: '/{{count}}か月',
      monthly: '月額',
      days: '/{{count}}日',
    },
  },
  alreadyHaveTitle: 'すでにお持ちのカードです',
  alreadyHaveMessage: 'このカードはすでにお持ちです。表示しますか？',
  unavailable: 'このカードを開けませんでした。もう一度お試しください。',
  badgesNew: '新着',
  reason: { featured: '注目', popular: '人気', recommended: 'おすすめ', 'new': '新着' },
  search: { resultsCount: '{{count}}件のカード' },
  seeAll: 'このカテゴリーのカードをすべて表示します',
  loading: 'カードを読み込んでいます',
  empty: '入会できるブランドがここに表示されます。',
};
