import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '条款与条件',
  termsOfService: '服务条款',
  privacyPolicy: '隐私政策',
};
