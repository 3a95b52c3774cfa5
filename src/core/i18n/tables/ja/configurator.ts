import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'お選びください：{{category}}',
  chosen: '選択済み',
};
