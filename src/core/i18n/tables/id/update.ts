import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'Perlu pembaruan',
  forceMessage: 'Perbarui Orvik ke versi {{version}} untuk melanjutkan.',
  updateNow: 'Perbarui sekarang',
  recommended: {
    title: 'Versi baru sudah tersedia',
    message: 'Orvik {{version}} siap untuk Anda.',
    benefit: 'Lebih cepat, lebih aman, dengan perbaikan terbaru',
  },
  required: {
    message: 'Perbarui Orvik ke versi {{minVersion}} atau lebih baru untuk melanjutkan.',
    updateApp: 'Perbarui',
    generic: 'Perbarui Orvik untuk memakai kartu ini.',
  },
};
