import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody: '你好：\n\n這張卡片欠缺部分資料，我無法新增。\n\n卡片：{{cardId}}\n時間：{{timestamp}}',
  cta: {
    pricingUnavailable: '暫無價格',
    joinNow: '加入',
    renewNow: '續期',
    upgradeNow: '升級',
    buyGiftCard: '購買禮品卡',
  },
  notEligibleTitle: '你暫時未能取得',
  offerFailed: '無法確認你能否辦理此卡。',
  membership: {
    newMember: '新會員',
    perYearBreakdown: '（{{price}}/年）',
    upgrades: '升級你的{{card}}。',
    upgradeEnds: '該卡的費用已付至{{date}}，升級後即告終止。',
    tenure: {
      year: '/年',
      years: '/{{count}} 年',
      annual: '每年',
      months: '/{{count}} 個月',
      monthly: '每月',
      days: '/{{count}} 天',
    },
  },
  alreadyHaveTitle: '已在你的卡包內',
  alreadyHaveMessage: '你已擁有這張卡。要查看嗎？',
  unavailable: '暫時未能開啟這張卡，請再試一次。',
  badgesNew: '新',
  reason: { featured: '精選', popular: '熱門', recommended: '為你推薦', 'new': '新上架' },
  search: { resultsCount: '找到 {{count}} 張卡' },
  seeAll: '顯示此類別的所有卡片',
  loading: '正在載入卡片',
  empty: '你可以加入的品牌會在這裏顯示。',
};
