import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'アップデートが必要です',
  required: {
    message: '続けるには、Orvikをバージョン{{minVersion}}以降に更新してください。',
    updateApp: 'アップデート',
    generic: 'このカードを使うには Orvik を更新してください。',
  },
};
