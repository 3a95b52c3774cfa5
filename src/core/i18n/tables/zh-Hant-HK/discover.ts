import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '探索',
  emptyTitle: '暫時沒有內容',
  emptyText: '下拉或按「重新整理」，查看新內容',
  topics_one: '有 {{count}} 個主題可瀏覽',
  topics_other: '有 {{count}} 個主題可瀏覽',
  topic: {
    forYou: '為你推薦',
    newThisWeek: '本星期新內容',
    nearYou: '你附近',
    yourBrands: '你的品牌',
    endingSoon: '即將結束',
    trending: '熱門',
  },
};
