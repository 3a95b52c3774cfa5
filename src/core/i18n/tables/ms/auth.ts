import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: 'Tukar nombor telefon',
  value: 'Semua kad ahli, tawaran dan ganjaran anda di satu tempat',
  changeMobileSupportBody:
    'Helo,\n\nSaya ingin menukar nombor telefon akaun saya dan memerlukan bantuan.\n\nNombor baharu saya: ',
  updateMobileInfo: 'Kami akan menghantar kod ke nombor baharu anda. Kad dengan nombor lama turut dikemas kini.',
  tellFriends: 'Maklumkan juga rakan anda: apa yang dihantar ke nombor lama akan sampai kepada pemilik baharunya.',
  newNumber: 'Nombor baharu',
  sendCode: 'Hantar kod',
  mobileUpdated: 'Nombor baharu anda sudah aktif',
  mobileCardsUpdated_one: '{{count}} kad turut dikemas kini',
  mobileCardsUpdated_other: '{{count}} kad turut dikemas kini',
};
