import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}, belum dibaca',
  like: 'Suka',
  disliked: 'Tidak disukai',
  feed: 'Mesej, terbaharu dahulu',
  askDelete: 'Padam selama-lamanya?',
  empty: 'Mesej daripada jenama ini untuk anda akan dipaparkan di sini.',
  emptyReceipts: 'Resit anda akan dipaparkan di sini.',
};
