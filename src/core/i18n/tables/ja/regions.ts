import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '国・地域を追加',
  preferred: '近い国と地域',
  other: 'その他すべて',
  description: '「見つける」には、これらの国と地域のブランドの情報が表示されます。',
  current: '現在いる国・地域',
  maxRegions: '選べる国・地域は{{count}}件までです。追加するには、どれかを削除してください。',
  searchHint: '国と地域を検索',
};
