import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '请选择：{{category}}',
  chosen: '已选择',
};
