import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '查看卡片',
};
