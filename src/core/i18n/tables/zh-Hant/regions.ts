import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '新增國家或地區',
  preferred: '附近',
  other: '其他國家和地區',
  description: '「探索」會顯示這些國家和地區的品牌內容。',
  current: '你所在的國家或地區',
  maxRegions: '最多可選 {{count}} 個國家或地區。請先移除一個再新增。',
  searchHint: '搜尋國家和地區',
};
