import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '请选择：{{category}}',
  removePiece: '去掉这一份',
  addPiece: '再加一份',
  chosen: '已选择',
};
