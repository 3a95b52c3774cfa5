import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: 'Halaman ini tidak dapat dibuka',
  shareTitle: 'Bagikan halaman ini',
  shareMessage: 'Lihat ini: {{url}}',
  share: 'Bagikan',
  openOutside: 'Buka di browser',
  hideToolbar: 'Sembunyikan bilah alat',
  holdToClose: 'Tekan lama untuk menutup',
  startPage: 'Halaman awal',
  bagWithCount: 'Tas, {{count}}',
};
