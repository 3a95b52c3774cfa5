import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akaun',
  delete: 'Padam akaun',
  logout: 'Log keluar',
};
