import type { Texts } from '../en/table';

export const spotlight: Texts<'spotlight'> = {
  keywords: {
    card: 'kartu, kartu anggota, keanggotaan, dompet, membership, card, wallet',
    offer: 'penawaran, kupon, voucer, diskon, promo, offer, coupon, voucher',
    ticket: 'tiket, acara, masuk, ticket, pass, event',
    message: 'pesan, kotak masuk, notifikasi, pemberitahuan, message, inbox',
    reward: 'hadiah, poin, stempel, reward, points',
    receipt: 'struk, kuitansi, faktur, pesanan, receipt, invoice, bill',
  },
  card: {
    showYourCard: 'Tampilkan kartu {{name}} Anda di Orvik',
    showYourItem: 'Tampilkan {{name}} Anda di Orvik',
    openInOrvik: 'Buka di Orvik',
    showYourCardUnnamed: 'Tampilkan kartu Anda di Orvik',
  },
  offerRedeemBefore: 'Gunakan {{name}} sebelum {{expiry}}',
  ticketCheckInBefore: 'Check-in untuk {{name}} sebelum {{expiry}}',
  ticketCheckInAt: 'Check-in di {{venue}} pada {{date}}, {{time}}',
  rewardEarnUntil: 'Kumpulkan {{name}} hingga {{expiry}}',
  message: {
    brandSubject: '{{brand}}: {{subject}}',
    subjectOpenInOrvik: '{{subject}} · Buka Orvik untuk membaca',
  },
  receipt: {
    brandReceiptOn: '{{brand}}: struk {{date}}',
    brandReceipt: '{{brand}}: struk',
    titleFallback: 'Struk',
    paidOpenInOrvik: 'Dibayar {{amount}} · Buka di Orvik',
    openInOrvik: 'Buka struk di Orvik',
  },
  reward: {
    titleFallback: 'Hadiah',
  },
};
