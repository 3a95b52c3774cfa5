import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '发现',
  empty: '这里还没有内容',
  cardsAvailable: '共 {{total}} 张卡可选',
};
