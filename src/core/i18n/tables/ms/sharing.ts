import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: 'Ingatkan',
  shareMore: 'Kongsi dengan lebih ramai orang',
  waitingForAcceptance: 'Menunggu diterima',
  recall: 'Tarik balik',
  recallTitle: 'Tarik balik?',
  recallCardMessage: '{{name}} tidak lagi boleh menerima kad ini.',
  recallFailed: 'Kad tidak dapat ditarik balik. Sila cuba lagi nanti.',
  title: 'Kongsi',
  messages: { transfer: { item: 'Hai {{recipientName}}, {{name}} menunggu anda di Orvik: {{url}}' } },
  fallbackRecipient: 'Seseorang',
  callPrompt: 'Telefon {{name}}',
  notYet: 'Belum boleh memberi kepada orang lain.',
};
