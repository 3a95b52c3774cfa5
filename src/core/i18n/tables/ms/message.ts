import type { Texts } from '../en/table';

export const message: Texts<'message'> = {};
