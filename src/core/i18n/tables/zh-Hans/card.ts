import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '查看卡片',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '还没有卡片',
      message: '添加卡片后会显示在这里。',
    },
    noResults: {
      title: '找不到卡片',
      message: '没有与“{{term}}”匹配的卡片。',
    },
  },
  add: '添加卡片',
  custom: '自制卡片',
  one: '卡片',
  new: '新卡片',
  categories: {
    other: '其他',
    all: '全部',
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
  unknownBrand: '未知',
  expired: '已过期',
  list: {
    count: '{{count}} 张卡',
    unread: '{{count}} 条新内容',
    cardItemHint: '打开这张卡',
    searchPlaceholder: '搜索我的卡',
    scan: '扫码',
    showSmall: '显示小卡',
    showBig: '显示大卡',
    loading: '正在加载卡片',
  },
  actions: {
    pinToTop: '置顶',
    repinToTop: '移到最前',
    unpinFromTop: '取消置顶',
  },
  join: '加入',
  expire: '有效期至',
  code: '卡片条码',
};
