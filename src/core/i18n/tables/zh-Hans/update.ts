import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '需要更新',
  required: {
    message: '请将 Orvik 更新到 {{minVersion}} 或更高版本后继续。',
    updateApp: '更新',
    generic: '请更新 Orvik 以使用此卡。',
  },
};
