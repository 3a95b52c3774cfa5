import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: 'Tambah nilai sekarang' },
  auth: {
    grabAndGo: 'Ambil dan terus pergi',
    onlyPayForWhatYouTake: 'Anda hanya bayar apa yang diambil',
    authorizeNowPayLater: 'Benarkan sekarang, bayar selepas pintu ditutup',
    held: 'Sehingga {{amount}} ditahan sampai pintu ditutup.',
    addPaymentMethod: 'Tambah kad dahulu',
    opening: 'Sedang membuka pintu',
    slow: 'Mesin ini mengambil masa lebih lama daripada biasa. Jika anda keluar, pintu kekal tertutup dan tiada caj dikenakan.',
  },
  success: {
    doorUnlocked: 'Pintu sudah terbuka',
    takeWhatYouNeed: 'Ambil apa yang anda perlukan. Anda hanya bayar apa yang diambil.',
  },
  error: {
    topUpRequired: 'Tambah nilai untuk membuka pintu',
    machineInUse: 'Mesin sedang digunakan orang lain',
    machineUnavailable: 'Mesin ini tidak tersedia sekarang',
    networkError: 'Tiada sambungan',
    serviceError: 'Mesin tidak dapat dihubungi',
    authorizationFailed: 'Pintu kekal tertutup',
    addAmountToContinue: 'Tambah nilai {{amount}} untuk meneruskan.',
    checkConnection: 'Semak sambungan anda dan cuba lagi.',
  },
  network: { restored: 'Kembali dalam talian', readyToContinue: 'Anda boleh membuka pintu sekarang.' },
};
