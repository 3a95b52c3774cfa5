import type { Texts } from '../en/table';

export const common: Texts<'common'> = {
  copiedToClipboard: 'Disalin',
  copiedValueToClipboard: '{{value}} disalin',
  notCopied: 'Tidak dapat disalin',
  noMatch: 'Tiada padanan',
  savingsPercent: 'Jimat {{percent}}%',
  tabs: { Wallet: 'Dompet', Discover: 'Terokai', Library: 'Koleksi kad', Me: 'Profil' },
  searchCards: 'Cari kad',
  copied: 'Disalin',
  cannotBeUndone: 'Tindakan ini tidak boleh dibatalkan.',
  tryAgainIn: 'Sila cuba lagi dalam {{time}}.',
  areYouSure: 'Anda pasti?',
  slide: 'Leret untuk sahkan',
  listSeparator: ', ',
  labelled: '{{label}}: {{text}}',
  progress: { loading: 'Memuatkan', success: 'Selesai', failed: 'Tidak berjaya' },
  opening: 'Membuka…',
  opensAfterThis: 'Ini dibuka sebaik sahaja anda selesai di sini.',
};
