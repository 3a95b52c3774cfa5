import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'Ditambah ke kalendar anda',
    minutes: 'Anda akan diingatkan {{time}} minit sebelumnya.',
  },
  today: 'hari ini',
  inDays_one: 'dalam {{count}} hari',
  inDays_other: 'dalam {{count}} hari',
  card: {
    expiry: 'Kad anda tamat tempoh {{when}}',
    registration_one: 'Anda menerima kad {{count}} hari lalu tetapi belum mendaftarkannya',
    registration_other: 'Anda menerima kad {{count}} hari lalu tetapi belum mendaftarkannya',
  },
  offer: {
    expiry_one: '{{count}} tawaran tamat {{when}}',
    expiry_other: '{{count}} tawaran tamat {{when}}',
    start_one: '{{count}} tawaran bermula hari ini',
    start_other: '{{count}} tawaran bermula hari ini',
  },
  ticket: { start: '{{title}} bermula pada {{time}}', checkin: 'Daftar masuk {{title}} dibuka pada {{time}}' },
  messageUnread: 'Anda ada mesej yang belum dibaca',
  untitled: 'Pemberitahuan',
  bag: { checkout_one: 'Ada {{count}} barang dalam beg anda', checkout_other: 'Ada {{count}} barang dalam beg anda' },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: 'Notis', description: 'Pemberitahuan biasa' },
    critical: { name: 'Penting', description: 'Pemberitahuan penting yang muncul sebagai sepanduk' },
    silent: { name: 'Senyap', description: 'Pemberitahuan latar belakang tanpa bunyi' },
  },
};
