import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '見つける',
  emptyTitle: 'まだ何もありません',
  emptyText: '下に引くか「更新」をタップして、新しい情報を確認できます',
  topics_one: '{{count}}件のトピックがあります',
  topics_other: '{{count}}件のトピックがあります',
  topic: {
    forYou: 'おすすめ',
    newThisWeek: '今週の新着',
    nearYou: 'お近く',
    yourBrands: 'お持ちのブランド',
    endingSoon: 'まもなく終了',
    trending: '話題',
  },
};
