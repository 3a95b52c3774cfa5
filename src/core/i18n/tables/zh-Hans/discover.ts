import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '发现',
  cardsAvailable: '共 {{total}} 张卡可选',
  emptyTitle: '暂无内容',
  emptyText: '下拉或点按刷新，查看新内容',
  topics_one: '有 {{count}} 个主题可浏览',
  topics_other: '有 {{count}} 个主题可浏览',
};
