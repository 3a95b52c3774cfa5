import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody: '您好：\n\n这张卡片缺少部分信息，我无法添加。\n\n卡片：{{cardId}}\n时间：{{timestamp}}',
  cta: {
    pricingUnavailable: '暂无价格',
    joinNow: '加入',
    renewNow: '续期',
    upgradeNow: '升级',
    buyGiftCard: '购买礼品卡',
  },
  notEligibleTitle: '您暂时无法领取',
  offerFailed: '无法确认您能否办理此卡。',
  membership: {
    newMember: '新会员',
    perYearBreakdown: '（{{price}}/年）',
    upgrades: '升级您的{{card}}。',
    upgradeEnds: '该卡的费用已付至{{date}}，升级后即告终止。',
    tenure: {
      year: '/年',
      years: '/{{count}} 年',
      annual: '每年',
      months: '/{{count}} 个月',
      monthly: '每月',
      days: '/{{count}} 天',
    },
  },
  alreadyHaveTitle: '已在您的卡包中',
  alreadyHaveMessage: '您已拥有这张卡。要查看吗？',
  unavailable: '暂时无法打开这张卡，请重试。',
  badgesNew: '新',
  reason: { featured: '精选', popular: '热门', recommended: '为您推荐', 'new': '新上架' },
  search: { resultsCount: '找到 {{count}} 张卡' },
  seeAll: '显示此类别的所有卡片',
  loading: '正在加载卡片',
  empty: '您可以加入的品牌将显示在这里。',
};
