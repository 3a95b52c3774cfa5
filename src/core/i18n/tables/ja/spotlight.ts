import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: 'カード, 会員証, 会員カード, ポイントカード, ウォレット, membership, card, wallet',
    offer: '特典, クーポン, 割引, 優待, offer, coupon, voucher',
    ticket: 'チケット, 入場券, イベント, ticket, pass, event',
    message: 'メッセージ, お知らせ, 通知, 受信箱, message, inbox',
    reward: 'リワード, ポイント, スタンプ, ごほうび, reward, points',
    receipt: 'レシート, 領収書, 請求書, 注文, receipt, invoice, bill',
  },
  card: {
    showYourCard: 'Orvikで{{name}}カードを表示',
    showYourItem: 'Orvikで{{name}}を表示',
    openInOrvik: 'Orvikで開く',
    showYourCardUnnamed: 'Orvikでカードを表示',
  },
  offerRedeemBefore: '{{expiry}}までに{{name}}を利用',
  ticketCheckInBefore: '{{expiry}}までに{{name}}にチェックイン',
  ticketCheckInAt: '{{date}} {{time}}、{{venue}}でチェックイン',
  rewardEarnUntil: '{{expiry}}まで{{name}}をためよう',
  message: {
    brandSubject: '{{brand}}：{{subject}}',
    subjectOpenInOrvik: '{{subject}} · Orvikで読む',
  },
  receipt: {
    brandReceiptOn: '{{brand}}：{{date}}のレシート',
    brandReceipt: '{{brand}}：レシート',
    titleFallback: 'レシート',
    paidOpenInOrvik: '{{amount}}支払い済み · Orvikで開く',
    openInOrvik: 'Orvikでレシートを開く',
  },
  reward: {
    titleFallback: 'リワード',
  },
};
