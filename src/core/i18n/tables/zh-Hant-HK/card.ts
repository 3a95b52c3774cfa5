import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '睇張卡',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '仲未有卡',
      message: '加入卡之後就會喺度顯示。',
    },
  },
  add: '新增卡片',
  custom: '自訂卡',
  one: '卡',
  new: '新卡',
  categories: {
    other: '其他',
  },
  name: '卡片名稱',
  number: '卡號',
};
