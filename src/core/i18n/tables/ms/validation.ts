import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: 'Sila isi bahagian ini',
  invalid: 'Sila semak bahagian ini',
  mustAgree: 'Sila setuju untuk meneruskan',
  email: 'Masukkan alamat e-mel penuh, contohnya name@example.com',
  name: 'Masukkan nama dengan huruf',
  url: 'Masukkan alamat web penuh, contohnya example.com',
  number: 'Masukkan nombor',
  minLength_one: 'Masukkan sekurang-kurangnya {{count}} aksara',
  minLength_other: 'Masukkan sekurang-kurangnya {{count}} aksara',
  maxLength_one: 'Gunakan paling banyak {{count}} aksara',
  maxLength_other: 'Gunakan paling banyak {{count}} aksara',
  minItems: 'Pilih sekurang-kurangnya {{count}}',
  maxItems: 'Pilih paling banyak {{count}}',
  minimum: 'Masukkan {{count}} atau lebih',
  maximum: 'Masukkan {{count}} atau kurang',
  minAge: 'Anda perlu berumur sekurang-kurangnya {{count}} tahun',
  maxAge: 'Sila semak tahun lahir',
  dateAfter: 'Pilih tarikh selepas “{{date}}”',
};
