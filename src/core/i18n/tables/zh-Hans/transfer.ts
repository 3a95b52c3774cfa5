import type { Texts } from '../en/table';

export const transfer: Texts<'transfer'> = { transferredAt: '{{date}}已接受' };
