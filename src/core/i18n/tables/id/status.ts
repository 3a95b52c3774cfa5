import type { Texts } from '../en/table';

export const status: Texts<'status'> = {};
