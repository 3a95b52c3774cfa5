import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = { gift: { packaging: 'Bungkus kado', message: 'Pesan kado' }, title: 'Tas belanja' };
