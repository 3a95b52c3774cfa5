import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: '卡片, 会员卡, 会员, 钱包, 會員卡, membership, card, wallet',
    offer: '优惠券, 优惠, 券, 折扣, offer, coupon, voucher',
    ticket: '票券, 门票, 订票, ticket, pass, event',
    message: '消息, 讯息, 通知, 收件箱, message, inbox',
    reward: '奖赏, 积分, 奖励, reward, points',
    receipt: '收据, 发票, 单据, 订单, receipt, invoice, bill',
  },
  card: {
    showYourCard: '在 Orvik 查看您的{{name}}卡',
    showYourItem: '在 Orvik 查看您的{{name}}',
    openInOrvik: '在 Orvik 打开',
    showYourCardUnnamed: '在 Orvik 查看您的卡片',
  },
  offerRedeemBefore: '在 {{expiry}} 前兑换 {{name}}',
  ticketCheckInBefore: '在 {{expiry}} 前为 {{name}} 签到',
  ticketCheckInAt: '于 {{date}} {{time}} 在 {{venue}} 签到',
  rewardEarnUntil: '在 {{expiry}} 前累积 {{name}}',
  message: {
    brandSubject: '{{brand}}：{{subject}}',
    subjectOpenInOrvik: '{{subject}} · 打开 Orvik 查看',
  },
  receipt: {
    brandReceiptOn: '{{brand}}：{{date}}订单收据',
    brandReceipt: '{{brand}}：收据',
    titleFallback: '收据',
    paidOpenInOrvik: '已支付 {{amount}} · 在 Orvik 打开',
    openInOrvik: '在 Orvik 打开收据',
  },
  reward: {
    titleFallback: '奖赏',
  },
};
