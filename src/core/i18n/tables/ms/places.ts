import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: 'Waktu operasi' },
  at: 'Anda di {{name}}',
  nearest: '{{name}} terdekat',
  empty: { title: 'Tambah tempat', description: 'Kad ini muncul paling atas apabila anda di sana.' },
  eta: {
    duration: '{{count}} minit',
    meters: '{{value}} m',
    kilometers: '{{value}} km',
    chooseApp: 'Buka arah dalam',
    directions: 'Arah, {{time}}',
  },
  detail: {
    open24Hours: 'Buka 24 jam',
    closesAt: 'Buka hingga {{time}}',
    openNow: 'Buka sekarang',
    opensAt: 'Dibuka pada {{time}}',
    opensOn: 'Dibuka {{day}} pada {{time}}',
    closedNow: 'Tutup',
  },
};
