import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: 'Tiket',
  },
  list: {
    upcoming: 'Akan datang',
    past: 'Lepas',
  },
  time: {
    checkedIn: 'Telah daftar masuk',
    now: 'Sedang berlangsung',
    transferred: 'Telah diberikan',
  },
  checkIn: {
    scanHint: 'Imbas kod di pintu masuk',
    tagHint:
      'Dekatkan bahagian atas telefon anda pada tag di pintu masuk. Hanya ada kod bercetak? Imbasnya dari dompet anda.',
    failed: 'Daftar masuk tidak berjaya. Sila cuba lagi.',
  },
  calendarFailed: 'Tiket tidak dapat ditambah ke kalendar anda.',
  a11y: {
    calendar: 'Tambah ke kalendar',
    share: 'Beri tiket kepada seseorang',
    expand: 'Papar semua {{total}} tiket',
    collapse: 'Susun semula tiket',
    directions: 'Arah ke {{address}}',
  },
  front: {
    date: 'Tarikh',
    time: 'Masa',
    venue: 'Tempat',
    admits: 'Baki kemasukan',
    venueTime: '{{time}} di {{place}}',
  },
  fields: {
    admit: 'Untuk',
    hall: 'Dewan',
    row: 'Baris',
    seat: 'Tempat duduk',
    gate: 'Pintu',
    section: 'Bahagian',
    table: 'Meja',
    level: 'Aras',
    holder: 'Pemegang',
  },
};
