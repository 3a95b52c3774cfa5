import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '发现',
  emptyTitle: '暂无内容',
  emptyText: '下拉或点按“刷新”，查看新内容',
  topics_one: '有 {{count}} 个主题可浏览',
  topics_other: '有 {{count}} 个主题可浏览',
  topic: {
    forYou: '为您推荐',
    newThisWeek: '本周新内容',
    nearYou: '您附近',
    yourBrands: '您的品牌',
    endingSoon: '即将结束',
    trending: '热门',
  },
};
