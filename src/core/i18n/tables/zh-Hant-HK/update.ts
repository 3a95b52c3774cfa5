import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '需要更新',
  required: {
    message: '請將 Orvik 更新到 {{minVersion}} 或以上版本再繼續。',
    updateApp: '更新',
    generic: '請更新 Orvik 以使用此卡。',
  },
};
