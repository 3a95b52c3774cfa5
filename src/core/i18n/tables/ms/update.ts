import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'Kemas kini diperlukan',
  forceMessage: 'Sila kemas kini Orvik kepada versi {{version}} untuk meneruskan.',
  updateNow: 'Kemas kini sekarang',
  recommended: {
    title: 'Versi baharu sudah tiba',
    message: 'Orvik {{version}} sedia untuk anda.',
    benefit: 'Lebih pantas, lebih selamat, dengan pembaikan terkini',
  },
  required: {
    message: 'Kemas kini Orvik kepada versi {{minVersion}} atau lebih baharu untuk meneruskan.',
    updateApp: 'Kemas kini',
    generic: 'Kemas kini Orvik untuk menggunakan kad ini.',
  },
};
