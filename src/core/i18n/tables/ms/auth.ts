import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: 'Tukar nombor telefon',
  value: 'Semua kad ahli, tawaran dan ganjaran anda di satu tempat',
  changeMobileSupportBody:
    'Helo,\n\nSaya ingin menukar nombor telefon akaun saya dan memerlukan bantuan.\n\nNombor baharu saya: ',
};
