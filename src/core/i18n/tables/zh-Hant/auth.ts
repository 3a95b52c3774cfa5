import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '變更手機號碼',
};
