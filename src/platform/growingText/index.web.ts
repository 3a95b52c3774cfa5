import type { GrowingTextStyle } from './types';

export const growingTextStyle: GrowingTextStyle & { fieldSizing: string } = { fieldSizing: 'content' };
