import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '添加国家或地区',
  preferred: '附近',
  other: '其他国家和地区',
  description: '“发现”会显示这些国家和地区的品牌内容。',
  current: '您所在的国家或地区',
  maxRegions: '最多可选 {{count}} 个国家或地区。请先移除一个再添加。',
  searchHint: '搜索国家和地区',
};
