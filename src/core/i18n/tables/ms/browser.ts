import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: 'Halaman ini tidak dapat dibuka',
  shareTitle: 'Kongsi halaman ini',
  shareMessage: 'Cuba lihat ini: {{url}}',
  share: 'Kongsi',
  openOutside: 'Buka dalam pelayar',
  hideToolbar: 'Sembunyikan bar alat',
  holdToClose: 'Tekan lama untuk menutup',
  startPage: 'Halaman mula',
  bagWithCount: 'Beg, {{count}}',
};
