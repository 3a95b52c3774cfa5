import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: 'Tersalin',
  copiedValueToClipboard: '{{value}} tersalin',
  notCopied: 'Tidak dapat disalin',
  noMatch: 'Tidak ada yang cocok',
  savingsPercent: 'Hemat {{percent}}%',
  tabs: { Wallet: 'Dompet', Discover: 'Jelajahi', Library: 'Koleksi kartu', Me: 'Profil' },
  searchCards: 'Cari kartu',
  copied: 'Tersalin',
  cannotBeUndone: 'Ini tidak dapat dibatalkan.',
  tryAgainIn: 'Coba lagi dalam {{time}}.',
  areYouSure: 'Anda yakin?',
  slide: 'Geser untuk konfirmasi',
  listSeparator: ', ',
  labelled: '{{label}}: {{text}}',
  progress: { loading: 'Memuat', success: 'Selesai', failed: 'Tidak berhasil' },
  opening: 'Membuka…',
  opensAfterThis: 'Ini terbuka begitu Anda selesai di sini.',
};
