import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: 'Tiket',
  },
  list: {
    upcoming: 'Mendatang',
    past: 'Sebelumnya',
  },
  time: {
    checkedIn: 'Sudah check-in',
    now: 'Sedang berlangsung',
    transferred: 'Diberikan',
  },
  checkIn: {
    scanHint: 'Pindai kode di pintu masuk',
    tagHint: 'Dekatkan bagian atas ponsel Anda ke tag di pintu masuk. Hanya ada kode cetak? Pindai dari dompet Anda.',
    failed: 'Check-in tidak berhasil. Silakan coba lagi.',
  },
  calendarFailed: 'Tiket tidak dapat ditambahkan ke kalender Anda.',
  a11y: {
    calendar: 'Tambahkan ke kalender',
    share: 'Berikan tiket kepada seseorang',
    expand: 'Tampilkan semua {{total}} tiket',
    collapse: 'Tumpuk tiket lagi',
    directions: 'Rute ke {{address}}',
  },
  front: {
    date: 'Tanggal',
    time: 'Waktu',
    venue: 'Tempat',
    admits: 'Sisa masuk',
    venueTime: '{{time}} di {{place}}',
  },
  fields: {
    admit: 'Untuk',
    hall: 'Studio',
    row: 'Baris',
    seat: 'Kursi',
    gate: 'Gerbang',
    section: 'Bagian',
    table: 'Meja',
    level: 'Lantai',
    holder: 'Pemegang',
  },
};
