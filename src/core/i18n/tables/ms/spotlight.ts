import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: 'kad, kad ahli, keahlian, dompet, membership, card, wallet',
    offer: 'tawaran, kupon, baucar, diskaun, promosi, offer, coupon, voucher',
    ticket: 'tiket, pas, acara, ticket, pass, event',
    message: 'mesej, peti masuk, pemberitahuan, message, inbox',
    reward: 'ganjaran, mata, cop, reward, points',
    receipt: 'resit, invois, bil, pesanan, receipt, invoice, bill',
  },
  card: {
    showYourCard: 'Tunjukkan kad {{name}} anda dalam Orvik',
    showYourItem: 'Tunjukkan {{name}} anda dalam Orvik',
    openInOrvik: 'Buka dalam Orvik',
    showYourCardUnnamed: 'Tunjukkan kad anda dalam Orvik',
  },
  offerRedeemBefore: 'Gunakan {{name}} sebelum {{expiry}}',
  ticketCheckInBefore: 'Daftar masuk untuk {{name}} sebelum {{expiry}}',
  ticketCheckInAt: 'Daftar masuk di {{venue}} pada {{date}}, {{time}}',
  rewardEarnUntil: 'Kumpul {{name}} sehingga {{expiry}}',
  message: {
    brandSubject: '{{brand}}: {{subject}}',
    subjectOpenInOrvik: '{{subject}} · Buka Orvik untuk membaca',
  },
  receipt: {
    brandReceiptOn: '{{brand}}: resit {{date}}',
    brandReceipt: '{{brand}}: resit',
    titleFallback: 'Resit',
    paidOpenInOrvik: 'Dibayar {{amount}} · Buka dalam Orvik',
    openInOrvik: 'Buka resit dalam Orvik',
  },
  reward: {
    titleFallback: 'Ganjaran',
  },
};
