import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: 'Isi saldo sekarang' },
  auth: {
    grabAndGo: 'Ambil, lalu jalan',
    onlyPayForWhatYouTake: 'Anda hanya membayar yang diambil',
    authorizeNowPayLater: 'Setujui sekarang, bayar setelah pintu tertutup',
    held: 'Maksimal {{amount}} ditahan sampai pintu tertutup.',
    addPaymentMethod: 'Tambah kartu dulu',
    opening: 'Membuka pintu',
    slow: 'Mesin ini lebih lama dari biasanya. Jika Anda keluar, pintunya tetap tertutup dan tidak ada biaya.',
  },
  success: {
    doorUnlocked: 'Pintunya terbuka',
    takeWhatYouNeed: 'Ambil yang Anda perlukan. Anda hanya membayar yang diambil.',
  },
  error: {
    topUpRequired: 'Isi saldo untuk membuka pintu',
    machineInUse: 'Mesin sedang dipakai orang lain',
    machineUnavailable: 'Mesin ini sedang tidak tersedia',
    networkError: 'Tidak ada koneksi',
    serviceError: 'Mesin tidak dapat dihubungi',
    authorizationFailed: 'Pintunya tetap tertutup',
    addAmountToContinue: 'Isi saldo {{amount}} untuk melanjutkan.',
    checkConnection: 'Periksa koneksi Anda, lalu coba lagi.',
  },
  network: { restored: 'Kembali online', readyToContinue: 'Anda dapat membuka pintu sekarang.' },
};
