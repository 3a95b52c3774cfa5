import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = { gift: { packaging: '礼品包装', message: '礼品留言' }, title: '购物袋' };
