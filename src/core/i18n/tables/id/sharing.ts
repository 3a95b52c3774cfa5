import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'Ingatkan',
  shareMore: 'Bagikan ke lebih banyak orang',
  waitingForAcceptance: 'Menunggu diterima',
  recall: 'Tarik kembali',
  recallTitle: 'Tarik kembali?',
  recallCardMessage: '{{name}} tidak bisa lagi menerima kartu ini.',
  recallFailed: 'Kartu tidak bisa ditarik kembali. Coba lagi nanti.',
  title: 'Bagikan',
  messages: { transfer: { item: 'Hai {{recipientName}}, {{name}} menunggu Anda di Orvik: {{url}}' } },
  fallbackRecipient: 'Seseorang',
  callPrompt: 'Telepon {{name}}',
  notYet: 'Belum bisa memberikan kepada orang lain.',
};
