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
  notEligibleTitle: '您目前无法获得此卡',
  offerFailed: '无法确认您能否办理此卡。',
  membership: {
    newMember: '新会员',
    perYearBreakdown: '（{{price}}/年）',
    tenure: {
      year: '/年',
      years: '/{{count}} 年',
      annual: '每年',
      months: '/{{count}} 个月',
      monthly: '每月',
      days: '/{{count}} 天',
    },
  },
};
