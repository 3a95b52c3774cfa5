import type { GrowingTextStyle } from './types';

/** Entries grow by themselves. */
export const growingTextStyle: GrowingTextStyle = {};
