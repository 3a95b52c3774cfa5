import type { UseGrowingText } from './types';

/** Entries grow by themselves. */
export const useGrowingText: UseGrowingText = () => undefined;
