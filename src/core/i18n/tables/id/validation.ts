import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: 'Harap isi bagian ini',
  invalid: 'Harap periksa bagian ini',
  mustAgree: 'Setujui untuk melanjutkan',
  email: 'Masukkan alamat email lengkap, misalnya name@example.com',
  name: 'Masukkan nama dengan huruf',
  url: 'Masukkan alamat web lengkap, misalnya example.com',
  number: 'Masukkan angka',
  minLength_one: 'Masukkan sedikitnya {{count}} karakter',
  minLength_other: 'Masukkan sedikitnya {{count}} karakter',
  maxLength_one: 'Gunakan paling banyak {{count}} karakter',
  maxLength_other: 'Gunakan paling banyak {{count}} karakter',
  minItems: 'Pilih sedikitnya {{count}}',
  maxItems: 'Pilih paling banyak {{count}}',
  minimum: 'Masukkan {{count}} atau lebih',
  maximum: 'Masukkan {{count}} atau kurang',
  minAge: 'Usia Anda harus sedikitnya {{count}} tahun',
  maxAge: 'Harap periksa tahun lahir',
  dateAfter: 'Pilih tanggal setelah “{{date}}”',
};
