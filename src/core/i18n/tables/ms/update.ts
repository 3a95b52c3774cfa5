import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'Kemas kini diperlukan',
  required: {
    message: 'Kemas kini Orvik kepada versi {{minVersion}} atau lebih baharu untuk meneruskan.',
    updateApp: 'Kemas kini',
    generic: 'Kemas kini Orvik untuk menggunakan kad ini.',
  },
};
