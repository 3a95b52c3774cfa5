import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: 'Mulai ulang',
  turn: 'Putar',
  changeShape: 'Ubah bentuk',
  keepShape: 'Pertahankan bentuk',
  takeAgain: 'Ambil foto lain',
  chooseAgain: 'Pilih foto lain',
  take: 'Ambil foto',
  flashOn: 'Nyalakan lampu kilat',
  flashOff: 'Matikan lampu kilat',
  otherCamera: 'Ganti kamera',
};
