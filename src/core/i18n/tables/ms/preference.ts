import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: 'Buka kunci dengan cap jari atau wajah',
};
