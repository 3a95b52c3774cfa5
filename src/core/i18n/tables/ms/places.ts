import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: {
    title: 'Waktu operasi',
  },
};
