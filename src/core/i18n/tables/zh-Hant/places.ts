import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: {
    title: '營業時間',
  },
};
