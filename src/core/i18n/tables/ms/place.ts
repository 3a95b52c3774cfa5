import type { Texts } from '../en/table';

export const place: Texts<'place'> = {
  '24hr': 'Buka 24 jam',
  hours: 'Waktu operasi',
};
