import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {};
