import type { Texts } from '../en/table';

export const rewards: Texts<'rewards'> = {};
