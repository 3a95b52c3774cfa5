import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody: '你好：\n\n這張卡片欠缺部分資料，我無法新增。\n\n卡片：{{cardId}}\n時間：{{timestamp}}',
};
