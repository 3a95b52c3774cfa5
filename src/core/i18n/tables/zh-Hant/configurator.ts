import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '請選擇：{{category}}',
  removePiece: '移除這一份',
  addPiece: '再加一份',
  chosen: '已選擇',
};
