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
  refusals: {
    limitReached: '你持有的这种卡片已达上限。',
    excluded: '这张卡片不能与你已有的卡片同时持有。',
    nothingToRenew: '目前没有可续期的卡片。',
    nothingToUpgrade: '你没有可以升级为此卡的卡片。',
  },
  ended: {
    gone: '卡片不可用',
    recalled: '卡片已取消',
    inconsistent: '出了点问题',
  },
  sentBy: '你收到了来自{{brand}}的卡片',
};
