import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: 'Akaun',
  delete: 'Padam akaun',
  logout: 'Log keluar',
  support: 'Sokongan',
  deleteRequestBody:
    'Helo,\n\nSila padamkan akaun saya. Saya masih mempunyai keahlian berikut:\n\n{{memberships}}\n\nTerima kasih.',
};
