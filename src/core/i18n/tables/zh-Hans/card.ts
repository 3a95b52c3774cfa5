import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '查看卡片',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '还没有卡片',
      message: '添加卡片后会显示在这里。',
    },
  },
  add: '添加卡片',
  custom: '自制卡片',
  one: '卡片',
  new: '新卡片',
  categories: {
    other: '其他',
  },
  name: '卡片名称',
  number: '卡号',
};
