import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '請選擇：{{category}}',
  chosen: '已選擇',
};
