import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '선택해 주세요: {{category}}',
  removePiece: '이것 빼기',
  addPiece: '하나 더 추가',
  chosen: '선택함',
};
