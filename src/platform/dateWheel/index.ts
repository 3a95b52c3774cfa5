import type { DateWheel as Wheel } from './types';

/** Android has a dialog, and no wheels that fit into a form. */
export const DateWheel: Wheel = null;
