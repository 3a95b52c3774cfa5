import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: 'Mula semula',
  turn: 'Putar',
  changeShape: 'Ubah bentuk',
  keepShape: 'Kekalkan bentuk',
  takeAgain: 'Ambil foto lain',
  chooseAgain: 'Pilih foto lain',
  take: 'Ambil foto',
  flashOn: 'Hidupkan denyar',
  flashOff: 'Matikan denyar',
  otherCamera: 'Tukar kamera',
};
