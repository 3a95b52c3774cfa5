import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '需要更新',
  forceMessage: '請將 Orvik 更新至 {{version}} 版本後繼續。',
  updateNow: '立即更新',
  recommended: {
    title: '新版本來了',
    message: 'Orvik {{version}} 已經準備好了。',
    benefit: '更快、更安全，並包含最新修正',
  },
  required: {
    message: '請將 Orvik 更新至 {{minVersion}} 或以上版本後繼續。',
    updateApp: '更新',
    generic: '請更新 Orvik 以使用此卡。',
  },
};
