import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改手机号码',
};
