import type { Texts } from '../en/table';

export const transfer: Texts<'transfer'> = { transferredAt: '{{date}}に受け取り済み' };
