import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}, belum dibaca',
  like: 'Suka',
  disliked: 'Tidak disukai',
  feed: 'Pesan, terbaru lebih dulu',
  askDelete: 'Hapus selamanya?',
  empty: 'Pesan dari merek ini untuk Anda akan muncul di sini.',
  emptyReceipts: 'Struk Anda akan muncul di sini.',
};
