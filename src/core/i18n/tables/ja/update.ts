import type { Texts } from '../en/table';

export const update: Texts<'update'> = {
  titleRequired: 'アップデートが必要です',
  forceMessage: '続けるには、Orvikをバージョン{{version}}にアップデートしてください。',
  updateNow: '今すぐアップデート',
  recommended: {
    title: '新しいバージョンがあります',
    message: 'Orvik {{version}}をご利用いただけます。',
    benefit: 'より速く、より安全に。最新の修正も含みます',
  },
  required: {
    message: '続けるには、Orvikをバージョン{{minVersion}}以降にアップデートしてください。',
    updateApp: 'アップデート',
    generic: 'このカードを使うにはOrvikをアップデートしてください。',
  },
};
