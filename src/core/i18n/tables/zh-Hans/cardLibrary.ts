import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody: '您好：\n\n这张卡片缺少部分信息，我无法添加。\n\n卡片：{{cardId}}\n时间：{{timestamp}}',
};
