import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = { gift: { packaging: '禮品包裝', message: '禮品留言' }, title: '購物袋' };
