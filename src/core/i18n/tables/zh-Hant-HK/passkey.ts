import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {};
