import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'Perlu pembaruan',
  required: {
    message: 'Perbarui Orvik ke versi {{minVersion}} atau lebih baru untuk melanjutkan.',
    updateApp: 'Perbarui',
    generic: 'Perbarui Orvik untuk memakai kartu ini.',
  },
};
