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
  refusals: {
    limitReached: '你呢款卡嘅數量已經去到上限。',
    excluded: '呢張卡唔可以同你已有嘅卡一齊用。',
    nothingToRenew: '而家冇卡可以續期。',
    nothingToUpgrade: '你冇卡可以升級做呢張卡。',
  },
  ended: {
    gone: '張卡用唔到',
    recalled: '張卡取消咗',
    inconsistent: '出咗啲問題',
  },
  sentBy: '你收到{{brand}}送嘅卡',
};
