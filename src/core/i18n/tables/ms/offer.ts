import type { Texts } from '../en/table';

export const offer: Texts<'offer'> = {};
