import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '探索',
  cardsAvailable: '共 {{total}} 張卡可選',
  emptyTitle: '暫時沒有內容',
  emptyText: '下拉或按重新整理，查看新內容',
  topics_one: '有 {{count}} 個主題可瀏覽',
  topics_other: '有 {{count}} 個主題可瀏覽',
};
