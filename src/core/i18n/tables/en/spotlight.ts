/** Texts of the system's search index; it reads the keywords of every language, whichever is in use. */
export const spotlight = {
  keywords: {
    card: 'card, loyalty card, membership, member, wallet',
    offer: 'offer, coupon, voucher, discount, deal',
    ticket: 'ticket, pass, event, admission',
    message: 'message, inbox, notification, news',
    reward: 'reward, points, stamps, loyalty',
    receipt: 'receipt, invoice, bill, order',
  },
  card: {
    showYourCard: 'Show your {{name}} card in Orvik',
    showYourItem: 'Show your {{name}} in Orvik',
    openInOrvik: 'Open in Orvik',
    showYourCardUnnamed: 'Show your card in Orvik',
  },
  offerRedeemBefore: 'Use {{name}} before {{expiry}}',
  ticketCheckInBefore: 'Check in for {{name}} before {{expiry}}',
  ticketCheckInAt: 'Check in at {{venue}} on {{date}}, {{time}}',
  rewardEarnUntil: 'Collect for {{name}} until {{expiry}}',
  message: {
    brandSubject: '{{brand}}: {{subject}}',
    subjectOpenInOrvik: '{{subject}} · Open Orvik to read',
  },
  receipt: {
    brandReceiptOn: '{{brand}}: receipt for {{date}}',
    brandReceipt: '{{brand}}: receipt',
    titleFallback: 'Receipt',
    paidOpenInOrvik: 'Paid {{amount}} · Open in Orvik',
    openInOrvik: 'Open the receipt in Orvik',
  },
  reward: {
    titleFallback: 'Reward',
  },
};
