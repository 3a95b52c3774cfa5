import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'お選びください：{{category}}',
  removePiece: 'この1点を取り消す',
  addPiece: 'もう1点追加',
  chosen: '選択済み',
};
