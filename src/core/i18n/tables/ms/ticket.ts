import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {};
