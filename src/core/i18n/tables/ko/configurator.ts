import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: '선택해 주세요: {{category}}',
  chosen: '선택함',
};
