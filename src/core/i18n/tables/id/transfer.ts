import type { Texts } from '../en/table';

export const transfer: Texts<'transfer'> = { transferredAt: 'Diterima {{date}}' };
