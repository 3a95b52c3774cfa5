import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: 'Tukar nombor telefon',
};
