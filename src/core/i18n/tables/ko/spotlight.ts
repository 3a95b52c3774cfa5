import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: '카드, 멤버십, 회원카드, 회원, 지갑, membership, card, wallet',
    offer: '혜택, 쿠폰, 할인, 교환권, offer, coupon, voucher',
    ticket: '티켓, 입장권, 이벤트, ticket, pass, event',
    message: '메시지, 알림, 소식, 받은함, message, inbox',
    reward: '리워드, 포인트, 스탬프, 적립, reward, points',
    receipt: '영수증, 청구서, 주문, receipt, invoice, bill',
  },
  card: {
    showYourCard: 'Orvik에서 {{name}} 카드 보기',
    showYourItem: 'Orvik에서 {{name}} 보기',
    openInOrvik: 'Orvik에서 열기',
    showYourCardUnnamed: 'Orvik에서 카드 보기',
  },
  offerRedeemBefore: '{{expiry}} 전에 {{name}} 사용하기',
  ticketCheckInBefore: '{{expiry}} 전에 {{name}} 체크인하기',
  ticketCheckInAt: '{{date}} {{time}} {{venue}} 체크인',
  rewardEarnUntil: '{{expiry}}까지 {{name}} 적립하기',
  message: {
    brandSubject: '{{brand}}: {{subject}}',
    subjectOpenInOrvik: '{{subject}} · Orvik에서 읽기',
  },
  receipt: {
    brandReceiptOn: '{{brand}}: {{date}} 영수증',
    brandReceipt: '{{brand}}: 영수증',
    titleFallback: '영수증',
    paidOpenInOrvik: '{{amount}} 결제 완료 · Orvik에서 열기',
    openInOrvik: 'Orvik에서 영수증 열기',
  },
  reward: {
    titleFallback: '리워드',
  },
};
