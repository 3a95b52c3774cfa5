import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: 'Jam buka' },
  at: 'Anda di {{name}}',
  nearest: '{{name}} terdekat',
  empty: { title: 'Tambah tempat', description: 'Kartu ini muncul paling atas saat Anda di sana.' },
  eta: {
    duration: '{{count}} mnt',
    meters: '{{value}} m',
    kilometers: '{{value}} km',
    chooseApp: 'Buka petunjuk arah di',
    directions: 'Petunjuk arah, {{time}}',
  },
  detail: {
    open24Hours: 'Buka 24 jam',
    closesAt: 'Buka sampai {{time}}',
    openNow: 'Buka sekarang',
    opensAt: 'Buka pukul {{time}}',
    opensOn: 'Buka {{day}} pukul {{time}}',
    closedNow: 'Tutup',
  },
};
