import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: '需要更新',
  forceMessage: '请将 Orvik 更新到 {{version}} 版本后继续。',
  updateNow: '立即更新',
  recommended: {
    title: '新版本来了',
    message: 'Orvik {{version}} 已经准备好了。',
    benefit: '更快、更安全，并包含最新修复',
  },
  required: {
    message: '请将 Orvik 更新到 {{minVersion}} 或更高版本后继续。',
    updateApp: '更新',
    generic: '请更新 Orvik 以使用此卡。',
  },
};
