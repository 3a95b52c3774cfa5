import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: 'Buka dengan sidik jari atau wajah',
};
