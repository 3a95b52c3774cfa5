import type { Texts } from '../en/table';

export const legal: Texts<'legal'> = {
  terms: '이용약관',
  termsOfService: '이용약관',
  privacyPolicy: '개인정보 처리방침',
};
