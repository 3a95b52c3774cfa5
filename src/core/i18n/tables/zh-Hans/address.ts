import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: '楼层',
  suggestions: '{{count}} 条建议',
  searchFailed: '暂时无法加载建议。您可以继续输入地址。',
  detailsFailed: '无法加载地址详情。请选择其他建议，或手动输入地址。',
};
