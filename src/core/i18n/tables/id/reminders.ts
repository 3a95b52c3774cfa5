import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'Ditambahkan ke kalender Anda',
    minutes: 'Anda akan diingatkan {{time}} menit sebelumnya.',
  },
  today: 'hari ini',
  inDays_one: 'dalam {{count}} hari',
  inDays_other: 'dalam {{count}} hari',
  card: {
    expiry: 'Kartu Anda berakhir {{when}}',
    registration_one: 'Anda menerima kartu {{count}} hari lalu, tetapi belum mendaftarkannya',
    registration_other: 'Anda menerima kartu {{count}} hari lalu, tetapi belum mendaftarkannya',
  },
  offer: {
    expiry_one: '{{count}} penawaran berakhir {{when}}',
    expiry_other: '{{count}} penawaran berakhir {{when}}',
    start_one: '{{count}} penawaran dimulai hari ini',
    start_other: '{{count}} penawaran dimulai hari ini',
  },
  ticket: { start: '{{title}} dimulai pukul {{time}}', checkin: 'Check-in {{title}} dibuka pukul {{time}}' },
  messageUnread: 'Ada pesan yang belum Anda baca',
  untitled: 'Notifikasi',
  bag: {
    checkout_one: 'Ada {{count}} barang di tas Anda',
    checkout_other: 'Ada {{count}} barang di tas Anda',
  },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: 'Notifikasi', description: 'Notifikasi biasa' },
    critical: { name: 'Penting', description: 'Notifikasi penting yang muncul sebagai banner' },
    silent: { name: 'Senyap', description: 'Notifikasi latar belakang tanpa suara' },
  },
};
