import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '利用規約',
  termsOfService: '利用規約',
  privacyPolicy: 'プライバシーポリシー',
};
