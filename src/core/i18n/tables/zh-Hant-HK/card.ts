import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '睇張卡',
  wallet: '卡包',
  empty: {
    noCards: {
      title: '仲未有卡',
      message: '加入卡之後就會喺度顯示。',
    },
    noResults: {
      title: '搵唔到卡',
      message: '冇卡符合「{{term}}」。',
    },
  },
  add: '新增卡片',
  custom: '自訂卡',
  one: '卡',
  new: '新卡',
  categories: {
    other: '其他',
    all: '全部',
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
  unknownBrand: '未知',
  expired: '過咗期',
  list: {
    count: '{{count}} 張卡',
    unread: '{{count}} 個新嘢',
    cardItemHint: '打開張卡',
    searchPlaceholder: '搵我嘅卡',
    scan: '掃碼',
    showSmall: '顯示細卡',
    showBig: '顯示大卡',
    loading: '載入緊你啲卡',
  },
  actions: {
    pinToTop: '置頂',
    repinToTop: '移至最頂',
    unpinFromTop: '取消置頂',
  },
  join: '加入',
  expire: '有效至',
  code: '卡片條碼',
};
