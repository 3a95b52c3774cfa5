import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '查看卡片',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '還沒有卡片',
      message: '新增卡片後會顯示在這裡。',
    },
  },
  add: '新增卡片',
  custom: '自製卡片',
  one: '卡片',
  new: '新卡片',
  categories: {
    other: '其他',
  },
  name: '卡片名稱',
  number: '卡號',
};
