import type { Texts } from '../en/table';

export const nfc: Texts<'nfc'> = {};
