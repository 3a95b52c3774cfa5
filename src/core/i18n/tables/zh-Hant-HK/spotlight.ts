import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: '卡片, 會員卡, 會員咭, 會籍, 錢包, 会员卡, membership, card, wallet',
    offer: '優惠券, 優惠, 券, 折扣, offer, coupon, voucher',
    ticket: '票券, 門票, 訂票, 订票, ticket, pass, event',
    message: '訊息, 消息, 通知, 收件箱, message, inbox',
    reward: '獎賞, 積分, 回贈, reward, points',
    receipt: '收據, 發票, 單據, 訂單, receipt, invoice, bill',
  },
  card: {
    showYourCard: '喺 Orvik 查看你嘅{{name}}卡',
    showYourItem: '喺 Orvik 查看你嘅{{name}}',
    openInOrvik: '喺 Orvik 開啟',
    showYourCardUnnamed: '喺 Orvik 查看你嘅卡片',
  },
  offerRedeemBefore: '喺 {{expiry}} 前兌換 {{name}}',
  ticketCheckInBefore: '喺 {{expiry}} 前為 {{name}} 報到',
  ticketCheckInAt: '喺 {{date}} {{time}} 喺 {{venue}} 報到',
  rewardEarnUntil: '喺 {{expiry}} 前累積 {{name}}',
  message: {
    brandSubject: '{{brand}}：{{subject}}',
    subjectOpenInOrvik: '{{subject}} · 喺 Orvik 打開查看',
  },
  receipt: {
    brandReceiptOn: '{{brand}}：{{date}}訂單收據',
    brandReceipt: '{{brand}}：收據',
    titleFallback: '收據',
    paidOpenInOrvik: '已支付 {{amount}} · 喺 Orvik 開啟',
    openInOrvik: '喺 Orvik 開啟收據',
  },
  reward: {
    titleFallback: '獎賞',
  },
};
