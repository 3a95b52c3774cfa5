import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '查看卡片',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '還沒有卡片',
      message: '新增卡片後會顯示在這裡。',
    },
    noResults: {
      title: '找不到卡片',
      message: '沒有符合「{{term}}」的卡片。',
    },
  },
  add: '新增卡片',
  custom: '自製卡片',
  one: '卡片',
  new: '新卡片',
  categories: {
    other: '其他',
    all: '全部',
  },
  name: '卡片名稱',
  number: '卡號',
  refusals: {
    limitReached: '你持有的這種卡片已達上限。',
    excluded: '這張卡片不能與你已有的卡片同時持有。',
    nothingToRenew: '目前沒有可續期的卡片。',
    nothingToUpgrade: '你沒有可以升級為此卡的卡片。',
  },
  ended: {
    gone: '卡片無法使用',
    recalled: '卡片已取消',
    inconsistent: '發生問題',
  },
  sentBy: '你收到來自{{brand}}的卡片',
  unknownBrand: '未知',
  expired: '已過期',
  list: {
    count: '{{count}} 張卡片',
    unread: '{{count}} 則新內容',
    cardItemHint: '開啟這張卡片',
    searchPlaceholder: '搜尋我的卡片',
    scan: '掃描條碼',
    showSmall: '顯示小卡片',
    showBig: '顯示大卡片',
    loading: '正在載入卡片',
  },
  actions: {
    pinToTop: '釘選到最上方',
    repinToTop: '移到最上方',
    unpinFromTop: '取消釘選',
  },
  join: '加入',
  expire: '有效至',
  code: '卡片條碼',
};
